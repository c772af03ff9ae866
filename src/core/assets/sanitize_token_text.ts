import { withoutControlCharacters } from '../utils/without_control_characters';

const longestText = 16;

/** A name or symbol that a token gave itself, fit to be shown in a line. */
export function sanitizeTokenText(text: string | null): string {
  const clean = withoutControlCharacters(text ?? '').trim();
  const characters = [...clean];
  return characters.length > longestText ? `${characters.slice(0, longestText - 1).join('')}…` : clean;
}
