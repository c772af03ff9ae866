import { concatBytes } from '@noble/curves/utils.js';
import { HDKey } from '@scure/bip32';
import { encodeUnified, unifiedTypes } from '../../../address/codecs/unified_encoding';
import { bip39Seed } from '../../../bip39/bip39_seed';
import { orchardKeys } from './orchard_keys';
import { saplingKeys } from './sapling_keys';

export interface ZcashAccountPhrase {
  readonly mnemonic: string;
  readonly passphrase: string;
  /** Of ZIP 32. */
  readonly accountIndex: number;
}

export interface ZcashDerivedAccount {
  /** The unified full viewing key: it sees all that the account gets and spends. */
  readonly viewingKey: string;
  /** The default one, which people are shown. */
  readonly unifiedAddress: string;
  /** The place of that address. */
  readonly diversifierIndex: number;
}

/** Gives the keys and addresses that every Zcash wallet has for this phrase. Takes some 50 ms. */
export async function deriveZcashAccount(phrase: ZcashAccountPhrase): Promise<ZcashDerivedAccount> {
  return zcashAccountOfSeed(await bip39Seed(phrase.mnemonic, phrase.passphrase), phrase.accountIndex);
}

function zcashAccountOfSeed(seed: Uint8Array, accountIndex: number): ZcashDerivedAccount {
  const transparent = HDKey.fromMasterSeed(seed).derive(`m/44'/133'/${accountIndex}'`);
  const sapling = saplingKeys(seed, accountIndex);
  const orchard = orchardKeys(seed, accountIndex);
  const [place, saplingReceiver] = firstReceiver(sapling.receiverAt);
  return {
    viewingKey: encodeUnified(
      'uview',
      new Map([
        [
          unifiedTypes.publicKeyHash,
          concatBytes(present(transparent.chainCode), present(transparent.publicKey)),
        ],
        [unifiedTypes.sapling, sapling.viewingKey],
        [unifiedTypes.orchard, orchard.viewingKey],
      ]),
    ),
    unifiedAddress: encodeUnified(
      'u',
      new Map([
        [unifiedTypes.publicKeyHash, present(transparent.deriveChild(0).deriveChild(place).pubKeyHash)],
        [unifiedTypes.sapling, saplingReceiver],
        [unifiedTypes.orchard, orchard.receiverAt(BigInt(place))],
      ]),
    ),
    diversifierIndex: place,
  };
}

/** Orchard and the transparent part have an address at every place, so Sapling decides. */
function firstReceiver(receiverAt: (place: bigint) => Uint8Array | null): readonly [number, Uint8Array] {
  for (let place = 0; ; place++) {
    const receiver = receiverAt(BigInt(place));
    if (receiver) {
      return [place, receiver];
    }
  }
}

function present(bytes: Uint8Array | null | undefined): Uint8Array {
  if (!bytes) {
    throw new TypeError('a key without one of its parts');
  }
  return bytes;
}
