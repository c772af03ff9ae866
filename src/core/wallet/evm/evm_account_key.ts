import { type Bip39Phrase, bip32PrivateKey } from '../../bip39/bip32_private_key';

export const evmAccountPath = "m/44'/60'/0'/0/0";

export function evmAccountKey(phrase: Bip39Phrase): Promise<Uint8Array> {
  return bip32PrivateKey(phrase, evmAccountPath);
}
