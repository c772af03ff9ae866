/*
 * Derives the viewing key and the addresses of a Sapling account from a seed. `masterKey` makes
 * the root, `childKey` is applied once for each step of the hardened path, and the last key yields
 * the public points and the incoming key. Addresses are computed on demand by `receiverAt`, and a
 * caller must be ready for places that have none.
 */
import { BinaryFF1 } from '@noble/ciphers/ff1.js';
import { jubjub, jubjub_findGroupHash, jubjub_groupHash } from '@noble/curves/misc.js';
import { bytesToNumberLE, concatBytes, numberToBytesLE } from '@noble/curves/utils.js';
import { blake2s } from '@noble/hashes/blake2.js';
import { hardenedPath } from './hardened_path';
import { expandKey, namedHash, splitKey, toScalar } from './zcash_hash';

const text = new TextEncoder();
const { Point } = jubjub;
const order = Point.Fn.ORDER;

/**
 * The secrets at one step of the path. `ask` and `nsk` are kept below `order`.
 */
interface ExtendedKey {
  readonly ask: bigint;
  readonly nsk: bigint;
  readonly ovk: Uint8Array;
  readonly dk: Uint8Array;
  readonly chainCode: Uint8Array;
}

/** What an account needs to show its Sapling addresses and to see what comes to them. */
export interface SaplingKeys {
  readonly viewingKey: Uint8Array;
  /** The 43 bytes of the address at a place, or null: about every second place has none. */
  readonly receiverAt: (place: bigint) => Uint8Array | null;
}

export function saplingKeys(seed: Uint8Array, account: number): SaplingKeys {
  // The chain code is dropped, since nothing is derived below the account.
  const { ask, dk, nsk, ovk } = hardenedPath(account).reduce(childKey, masterKey(seed));
  const ak = spendBase('Zcash_G_').multiply(ask).toBytes();
  const nk = spendBase('Zcash_H_').multiply(nsk).toBytes();
  const incoming = bytesToNumberLE(
    blake2s(concatBytes(ak, nk), { personalization: text.encode('Zcashivk') }),
  );
  // Keeps the low 251 bits. 2^251 is less than `order`, so the result is a valid scalar without
  // reduction.
  const ivk = incoming & ((1n << 251n) - 1n);
  const diversifiers = BinaryFF1(dk);
  return {
    viewingKey: concatBytes(ak, nk, ovk, dk),
    receiverAt(place) {
      const diversifier = diversifiers.encrypt(numberToBytesLE(place, 11));
      const base = diversifiedBase(diversifier);
      // A null base is passed on, so the caller can try the next place.
      return base && concatBytes(diversifier, base.multiply(ivk).toBytes());
    },
  };
}

function masterKey(seed: Uint8Array): ExtendedKey {
  const [key, chainCode] = splitKey(namedHash('ZcashIP32Sapling', seed));
  return {
    ask: toScalar(expandKey(key, 0x00), order),
    nsk: toScalar(expandKey(key, 0x01), order),
    ovk: expandKey(key, 0x02).subarray(0, 32),
    dk: expandKey(key, 0x10).subarray(0, 32),
    chainCode,
  };
}

function childKey({ ask, chainCode, dk, nsk, ovk }: ExtendedKey, step: Uint8Array): ExtendedKey {
  // All the parent's parts enter the hash, in this fixed order. The scalars are then added to the
  // parent's, while `ovk` and `dk` are hashed anew.
  const keys = [numberToBytesLE(ask, 32), numberToBytesLE(nsk, 32), ovk, dk];
  const [key, childChainCode] = splitKey(expandKey(chainCode, 0x11, ...keys, step));
  return {
    ask: (ask + toScalar(expandKey(key, 0x13), order)) % order,
    nsk: (nsk + toScalar(expandKey(key, 0x14), order)) % order,
    ovk: expandKey(key, 0x15, ovk).subarray(0, 32),
    dk: expandKey(key, 0x16, dk).subarray(0, 32),
    chainCode: childChainCode,
  };
}

/**
 * This search varies the input until it finds a point, which `diversifiedBase` cannot do: its
 * diversifier is part of the address.
 */
const spendBase = (name: string) => jubjub_findGroupHash(new Uint8Array(), text.encode(name));

function diversifiedBase(diversifier: Uint8Array) {
  try {
    return jubjub_groupHash(diversifier, text.encode('Zcash_gd'));
  } catch {
    return null; // The way in which it says that this diversifier leads to no point.
  }
}
