/*
 * Sets up the Pallas curve and a way to hash messages to its points. A message becomes field
 * elements, each is mapped to a related curve by `toIsogenousCurve` and carried over to Pallas by
 * `toPallas`, and the points are added up. The detour is needed because the simplified SWU map
 * works only where neither curve coefficient is zero, and Pallas has a = 0.
 */
import { createHasher, isogenyMap, mapToCurveSimpleSWU } from '@noble/curves/abstract/hash-to-curve.js';
import { Field } from '@noble/curves/abstract/modular.js';
import { type WeierstrassPoint, weierstrass } from '@noble/curves/abstract/weierstrass.js';
import { numberToBytesLE } from '@noble/curves/utils.js';
import { blake2b } from '@noble/hashes/blake2.js';

export type PallasPoint = WeierstrassPoint<bigint>;

/** The curve of the Orchard and Ironwood pools. */
export const pallas = {
  /** Of its coordinates. */
  p: 0x40000000000000000000000000000000224698fc094cf91b992d30ed00000001n,
  /** Of its scalars. */
  n: 0x40000000000000000000000000000000224698fc0994a8dd8c46eb2100000001n,
} as const;

const field = Field(pallas.p);

/**
 * The curve y² = x³ + 5 with the generator (-1, 2): 2² = 4 = (-1)³ + 5.
 */
const Point = weierstrass({
  ...pallas,
  h: 1n,
  a: 0n,
  b: 5n,
  Gx: pallas.p - 1n,
  Gy: 2n,
});

const toIsogenousCurve = mapToCurveSimpleSWU(field, {
  A: 0x18354a2eb0ea8c9c49be2d7258370742b74134581a27a59f92bb4b0b657a014bn,
  B: 1265n,
  Z: field.create(-13n),
});

/**
 * Numerator and denominator of x, then those of y, each with the coefficient of the lowest power
 * first. The order of the rows and within them matters.
 */
const toPallas = isogenyMap(field, [
  [
    0x1c71c71c71c71c71c71c71c71c71c71c8102eea8e7b06eb6eebec06955555580n,
    0x17329b9ec525375398c7d7ac3d98fd13380af066cfeb6d690eb64faef37ea4f7n,
    0x3509afd51872d88e267c7ffa51cf412a0f93b82ee4b994958cf863b02814fb76n,
    0x0e38e38e38e38e38e38e38e38e38e38e4081775473d8375b775f6034aaaaaaabn,
  ],
  [
    0x325669becaecd5d11d13bf2a7f22b105b4abf9fb9a1fc81c2aa3af1eae5b6604n,
    0x1d572e7ddc099cff5a607fcce0494a799c434ac1c96b6980c47f2ab668bcd71fn,
    0x1n,
  ],
  [
    0x025ed097b425ed097b425ed097b425ed0ac03e8e134eb3e493e53ab371c71c4fn,
    0x3fb98ff0d2ddcadd303216cce1db9ff11765e924f745937802e2be87d225b234n,
    0x1a84d7ea8c396c47133e3ffd28e7a09507c9dc17725cca4ac67c31d8140a7dbbn,
    0x1a12f684bda12f684bda12f684bda12f7642b01ad461bad25ad985b5e38e38e4n,
  ],
  [
    0x40000000000000000000000000000000224698fc094cf91b992d30ecfffffde5n,
    0x17033d3c60c68173573b3d7f7d681310d976bbfabbc5661d4d90ab820b12320an,
    0x0c02c5bcca0e6b7f0790bfb3506defb65941a3a4a97aa1b35a28279b1d1b42aen,
    0x1n,
  ],
]);

/**
 * The `DST` here is only a default, which `groupHash` replaces at each call so that domains stay
 * apart.
 */
const hasher = createHasher(
  Point,
  ([value]) => {
    // With `m: 1` an element has exactly one part; the check satisfies the type.
    if (value === undefined) {
      throw new TypeError('nothing to map to the curve');
    }
    const { x, y } = toIsogenousCurve(value);
    return toPallas(x, y);
  },
  { DST: 'pallas', expand: 'xmd', hash: blake2b, k: 256, m: 1, p: pallas.p },
);

/** A point that nobody knows a discrete logarithm of. */
export const groupHash = (domain: string, message: Uint8Array): PallasPoint =>
  hasher.hashToCurve(message, { DST: `${domain}-pallas_XMD:BLAKE2b_SSWU_RO_` });

/** Its x, with the lowest bit of y on top. */
export function pallasPointToBytes(point: PallasPoint): Uint8Array {
  const { x, y } = point.toAffine();
  // x is below 2^255, so bit 255 is free for the parity of y. The generator has y = 2, which
  // leaves it clear.
  return numberToBytesLE(x | ((y & 1n) << 255n), 32);
}
