import { ed25519 } from '@noble/curves/ed25519.js';
import { base58 } from '@scure/base';
import type { Bip39Phrase } from '../../../bip39/bip32_private_key';
import { bip39Seed } from '../../../bip39/bip39_seed';
import { slip10Ed25519Key } from './slip10_ed25519_key';
import { SolanaPath } from './solana_path';

/** What a wallet's key file holds. */
export interface SolanaAccountPhrase extends Bip39Phrase {
  readonly path: SolanaPath;
}

/** The secret half of an account's key. All of this is slow, for background jobs. */
export async function solanaSigningKey({
  mnemonic,
  passphrase,
  path,
}: SolanaAccountPhrase): Promise<Uint8Array> {
  return keyAt(await bip39Seed(mnemonic, passphrase), path);
}

export async function solanaAddressOf(account: SolanaAccountPhrase): Promise<string> {
  return addressOfKey(await solanaSigningKey(account));
}

/** The addresses on all paths, in the order of the paths. */
export async function solanaAddressesOf({ mnemonic, passphrase }: Bip39Phrase): Promise<string[]> {
  const seed = await bip39Seed(mnemonic, passphrase);
  return SolanaPath.members.map((path) => addressOfKey(keyAt(seed, path)));
}

export function addressOfKey(key: Uint8Array): string {
  return base58.encode(ed25519.getPublicKey(key));
}

function keyAt(seed: Uint8Array, path: SolanaPath): Uint8Array {
  return slip10Ed25519Key(seed, SolanaPath.derivationPath(path));
}
