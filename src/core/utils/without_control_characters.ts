/** Without line feeds, tabs and the like: fit for one line. */
export function withoutControlCharacters(text: string): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it removes
  return text.replace(/[\x00-\x1f\x7f]/g, '');
}
