import { ed25519 } from '@noble/curves/ed25519.js';

/** Whether the bytes stand for a point of the curve, in the one way in which each is written. */
export function isEd25519Point(bytes: Uint8Array): boolean {
  try {
    ed25519.Point.fromBytes(bytes);
    return true;
  } catch {
    return false;
  }
}
