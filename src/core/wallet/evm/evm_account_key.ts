import { type Bip39Phrase, bip32PrivateKey } from '../../bip39/bip32_private_key';
import { evmAccountPath } from './evm_account_path';

export function evmAccountKey(phrase: Bip39Phrase): Promise<Uint8Array> {
  return bip32PrivateKey(phrase, evmAccountPath);
}
