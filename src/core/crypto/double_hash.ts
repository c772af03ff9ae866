import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { sha256 } from './sha256';

/** A transaction's id, or a block's, from its bytes in hexadecimal. Throws for any other text. */
export function doubleHash(raw: string): string {
  return bytesToHex(sha256(sha256(hexToBytes(raw))).reverse());
}

/** Whether this is, in hexadecimal, the transaction or the block header with this id. */
export function hasDoubleHash(raw: unknown, id: string): raw is string {
  return typeof raw === 'string' && /^([0-9a-f]{2})+$/i.test(raw) && doubleHash(raw) === id;
}
