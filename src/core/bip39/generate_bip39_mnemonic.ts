import { entropyToMnemonic } from '@scure/bip39';
import { secureRandom } from '../crypto/secure_random';

/** A new phrase of English words. */
export async function generateBip39Mnemonic(words: 12 | 24 = 12): Promise<string> {
  const { wordlist } = await import('@scure/bip39/wordlists/english.js');
  return entropyToMnemonic(secureRandom((words * 4) / 3), wordlist);
}
