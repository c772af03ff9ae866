import { equalBytes } from '@noble/curves/utils.js';
import { base58xmr } from '@scure/base';
import { keccak256 } from '../../crypto/keccak256';

const checksumLength = 4;

/** Monero's and Zano's way of writing bytes. Null for other characters and impossible lengths. */
export function decodeBase58(text: string): Uint8Array | null {
  try {
    return base58xmr.decode(text);
  } catch {
    return null;
  }
}

/** The same without the checksum at the end; null where that is wrong. */
export function decodeCheckedBase58(text: string): Uint8Array | null {
  const bytes = decodeBase58(text);
  if (!bytes) {
    return null;
  }
  const body = bytes.subarray(0, -checksumLength);
  const checksum = keccak256(body).subarray(0, checksumLength);
  return equalBytes(checksum, bytes.subarray(-checksumLength)) ? body : null;
}
