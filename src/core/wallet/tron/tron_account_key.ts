import { type Bip39Phrase, bip32PrivateKey } from '../../bip39/bip32_private_key';

export const tronAccountPath = "m/44'/195'/0'/0/0";

export function tronAccountKey(phrase: Bip39Phrase): Promise<Uint8Array> {
  return bip32PrivateKey(phrase, tronAccountPath);
}
