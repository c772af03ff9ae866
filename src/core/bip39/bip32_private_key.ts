import { HDKey } from '@scure/bip32';
import { bip39Seed } from './bip39_seed';

export interface Bip39Phrase {
  readonly mnemonic: string;
  readonly passphrase: string;
}

/** The 32 bytes of the key at the end of a path such as "m/44'/60'/0'/0/0". Slow: for a background job. */
export async function bip32PrivateKey(phrase: Bip39Phrase, path: string): Promise<Uint8Array> {
  const { privateKey } = HDKey.fromMasterSeed(await bip39Seed(phrase.mnemonic, phrase.passphrase)).derive(
    path,
  );
  if (!privateKey) {
    throw new TypeError('a key without its private half');
  }
  return privateKey;
}
