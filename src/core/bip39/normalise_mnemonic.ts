import { Validators } from '../address/validators';

/** A phrase as people type it, in small letters with single spaces. */
export function normaliseMnemonic(phrase: string): string {
  return Validators.seedWords(phrase.toLowerCase()).join(' ');
}
