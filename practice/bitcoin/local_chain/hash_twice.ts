import { createHash } from 'node:crypto';

export function hashTwice(bytes: Uint8Array): Buffer {
  return sha256(sha256(bytes));
}

/** The id of a transaction without its witness, or the hash of a block's header, the way people write it. */
export function idOf(hex: string): string {
  return hashTwice(Buffer.from(hex, 'hex')).reverse().toString('hex');
}

function sha256(bytes: Uint8Array): Buffer {
  return createHash('sha256').update(bytes).digest();
}
