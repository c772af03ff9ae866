const longestText = 16;

/** A name or symbol that a token gave itself, fit to be shown in a line. */
export function sanitizeTokenText(text: string | null): string {
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it removes
  const clean = (text ?? '').replace(/[\x00-\x1f\x7f]/g, '').trim();
  const characters = [...clean];
  return characters.length > longestText ? `${characters.slice(0, longestText - 1).join('')}…` : clean;
}
