/*
 * Derives the viewing key and the addresses of an Orchard account from a seed. `spendingKey` walks
 * the hardened path, its result is expanded into separate keys, and `incomingViewingKey` commits
 * to these to get the scalar behind every address. The spending parts stay local: only the viewing
 * key and a function for receivers are returned.
 */
import { BinaryFF1 } from '@noble/ciphers/ff1.js';
import { concatBytes, numberToBytesLE } from '@noble/curves/utils.js';
import { hardenedPath } from './hardened_path';
import { groupHash, pallas, pallasPointToBytes } from './pallas';
import { expandKey, namedHash, splitKey, toScalar } from './zcash_hash';

const text = new TextEncoder();

/** The same for the pools Orchard and Ironwood. */
export interface OrchardKeys {
  readonly viewingKey: Uint8Array;
  /** The 43 bytes of the address at a place. Every place has one. */
  readonly receiverAt: (place: bigint) => Uint8Array;
}

export function orchardKeys(seed: Uint8Array, account: number): OrchardKeys {
  const key = spendingKey(seed, account);
  // `ask` and `rivk` multiply points and are reduced by the order `n`; `nk` is a coordinate and is
  // reduced by `p`. A mix-up would raise no error but give other keys.
  const ask = toScalar(expandKey(key, 0x06), pallas.n);
  const nk = toScalar(expandKey(key, 0x07), pallas.p);
  const rivk = toScalar(expandKey(key, 0x08), pallas.n);
  // Only x is kept, so `ask` and `n - ask` would give the same `ak`.
  const ak = groupHash('z.cash:Orchard', text.encode('G')).multiply(ask).toAffine().x;
  const [akBytes, nkBytes, rivkBytes] = [ak, nk, rivk].map((value) => numberToBytesLE(value, 32)) as [
    Uint8Array,
    Uint8Array,
    Uint8Array,
  ];
  const diversifiers = BinaryFF1(expandKey(rivkBytes, 0x82, akBytes, nkBytes).subarray(0, 32));
  const ivk = incomingViewingKey(ak, nk, rivk);
  return {
    viewingKey: concatBytes(akBytes, nkBytes, rivkBytes),
    receiverAt(place) {
      // Encryption maps the 11 bytes one to one, so two places never share a diversifier. With the
      // 32 bytes of the point that makes 43.
      const diversifier = diversifiers.encrypt(numberToBytesLE(place, 11));
      const base = groupHash('z.cash:Orchard-gd', diversifier);
      return concatBytes(diversifier, pallasPointToBytes(base.multiply(ivk)));
    },
  };
}

function spendingKey(seed: Uint8Array, account: number): Uint8Array {
  let [key, chainCode] = splitKey(namedHash('ZcashIP32Orchard', seed));
  for (const step of hardenedPath(account)) {
    [key, chainCode] = splitKey(expandKey(chainCode, 0x81, key, step));
  }
  return key;
}

/** A Sinsemilla commitment to the 255 bits of each key, ten at a time. */
function incomingViewingKey(ak: bigint, nk: bigint, rivk: bigint): bigint {
  let point = groupHash('z.cash:SinsemillaQ', text.encode('z.cash:Orchard-CommitIvk-M'));
  // Both keys are below 2^255, so they do not overlap: 510 bits, taken lowest first in 51 pieces.
  for (let bits = ak | (nk << 255n), taken = 0; taken < 510; taken += 10, bits >>= 10n) {
    point = point.add(groupHash('z.cash:SinsemillaS', numberToBytesLE(bits & 1023n, 4))).add(point);
  }
  const blinding = groupHash('z.cash:Orchard-CommitIvk-r', new Uint8Array()).multiply(rivk);
  // As a coordinate this is below `p`, which is less than `n`, so it can serve as a scalar
  // unreduced.
  return point.add(blinding).toAffine().x;
}
