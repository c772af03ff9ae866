import { bytesToNumberLE, concatBytes } from '@noble/curves/utils.js';
import { blake2b } from '@noble/hashes/blake2.js';

const text = new TextEncoder();

/** BLAKE2b with a personalisation, which is a text of 16 bytes. */
export const namedHash = (name: string, ...data: readonly Uint8Array[]): Uint8Array =>
  blake2b(concatBytes(...data), { personalization: text.encode(name) });

/** The 64 bytes by which all shielded keys are derived from each other. `tag` tells them apart. */
export const expandKey = (key: Uint8Array, tag: number, ...data: readonly Uint8Array[]): Uint8Array =>
  namedHash('Zcash_ExpandSeed', key, Uint8Array.of(tag), ...data);

/** A key and the chain code beside it. */
export const splitKey = (bytes: Uint8Array): readonly [key: Uint8Array, chainCode: Uint8Array] => [
  bytes.subarray(0, 32),
  bytes.subarray(32),
];

/** The bytes as a number, lowest first, below `modulus`. */
export const toScalar = (bytes: Uint8Array, modulus: bigint): bigint => bytesToNumberLE(bytes) % modulus;
