import { entropyToMnemonic } from '@scure/bip39';
import { type SecureRandom, secureRandom } from '../crypto/secure_random';

/** A new phrase of 12 English words. */
export async function generateBip39Mnemonic(random: SecureRandom = secureRandom): Promise<string> {
  const { wordlist } = await import('@scure/bip39/wordlists/english.js');
  return entropyToMnemonic(random(16), wordlist);
}
