import { InvalidPhraseException } from '../error/exceptions';
import { isValidBip39Mnemonic } from './is_valid_bip39_mnemonic';
import { normaliseMnemonic } from './normalise_mnemonic';

/** The phrase that people have typed, as wallets keep it. Throws when it is none. */
export async function mnemonicToRestore(typed: string, chain: string): Promise<string> {
  const mnemonic = normaliseMnemonic(typed);
  if (!(await isValidBip39Mnemonic(mnemonic))) {
    throw new InvalidPhraseException(`That recovery phrase is not a valid ${chain} (BIP39) phrase`);
  }
  return mnemonic;
}
