/*
 * Mixes bytes reversibly and without a key, in four rounds over a left and a right part. Each
 * round hashes one part and XORs the result into the other, so f4Unjumble can repeat the same
 * hashes in reverse order. That works because the length, and with it the split, stays the same.
 */
import { concatBytes, numberToBytesLE } from '@noble/curves/utils.js';
import { blake2b } from '@noble/hashes/blake2.js';

const text = new TextEncoder();
const blockLength = 64;

/** Mixes bytes so that every one depends on all others: whoever compares only the ends of an address sees a change. */
export function f4Jumble(bytes: Uint8Array): Uint8Array {
  const [left, right] = halves(bytes);
  const mixedRight = xor(right, expand(0, left, right.length));
  const mixedLeft = xor(left, shorten(0, mixedRight, left.length));
  const lastRight = xor(mixedRight, expand(1, mixedLeft, right.length));
  return concatBytes(xor(mixedLeft, shorten(1, lastRight, left.length)), lastRight);
}

export function f4Unjumble(bytes: Uint8Array): Uint8Array {
  const [left, right] = halves(bytes);
  const mixedLeft = xor(left, shorten(1, right, left.length));
  const mixedRight = xor(right, expand(1, mixedLeft, right.length));
  const firstLeft = xor(mixedLeft, shorten(0, mixedRight, left.length));
  return concatBytes(firstLeft, xor(mixedRight, expand(0, firstLeft, right.length)));
}

function halves(bytes: Uint8Array): readonly [Uint8Array, Uint8Array] {
  // 48 bytes split into 24 and 24, 200 into 64 and 136. The left part can't outgrow one BLAKE2b
  // hash, which has at most 64 bytes.
  const middle = Math.min(blockLength, Math.floor(bytes.length / 2));
  return [bytes.subarray(0, middle), bytes.subarray(middle)];
}

const xor = (one: Uint8Array, other: Uint8Array): Uint8Array =>
  one.map((byte, place) => byte ^ (other[place] ?? 0));

function shorten(round: number, bytes: Uint8Array, length: number): Uint8Array {
  return blake2b(bytes, { dkLen: length, personalization: personalization('UA_F4Jumble_H', round, 0) });
}

function expand(round: number, bytes: Uint8Array, length: number): Uint8Array {
  // 136 bytes take 3 blocks, cut from 192. The block number makes each hash differ.
  const blocks = Array.from({ length: Math.ceil(length / blockLength) }, (_, block) =>
    blake2b(bytes, { personalization: personalization('UA_F4Jumble_G', round, block) }),
  );
  return concatBytes(...blocks).subarray(0, length);
}

/**
 * 13 letters, the round and 2 bytes of block number fill the 16 bytes that BLAKE2b requires.
 */
const personalization = (name: string, round: number, block: number) =>
  concatBytes(text.encode(name), Uint8Array.of(round), numberToBytesLE(block, 2));
