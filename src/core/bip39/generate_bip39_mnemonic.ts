import { entropyToMnemonic } from '@scure/bip39';
import { type SecureRandom, secureRandom } from '../crypto/secure_random';

/** A new phrase of English words. */
export async function generateBip39Mnemonic(
  words: 12 | 24 = 12,
  random: SecureRandom = secureRandom,
): Promise<string> {
  const { wordlist } = await import('@scure/bip39/wordlists/english.js');
  return entropyToMnemonic(random((words * 4) / 3), wordlist);
}
