/** The beginning of a text, in UTF-16 code units. A character that the cut would halve is left out. */
export function cutText(text: string, length: number): string {
  return text.length > length ? text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '') : text;
}
