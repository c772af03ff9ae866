/** The text before the first separator and the text after it, which is null without one. */
export function splitOnce(text: string, separator: string): [before: string, after: string | null] {
  const index = text.indexOf(separator);
  return index < 0 ? [text, null] : [text.slice(0, index), text.slice(index + separator.length)];
}
