import { withoutControlCharacters } from '../utils/without_control_characters';
import { cutText } from './cut_text';

/** In UTF-16 code units. */
export const longestAuthor = 24;

/** A display name as it is stored and shown to others. */
export function sanitizeAuthor(name: string): string {
  return cutText(withoutControlCharacters(name).trim(), longestAuthor);
}
