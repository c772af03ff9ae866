import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { sha256 } from '../../crypto/sha256';

/** A transaction's id, or a block's, from its bytes in hexadecimal. */
export function doubleHash(raw: string): string {
  return bytesToHex(sha256(sha256(hexToBytes(raw))).reverse());
}
