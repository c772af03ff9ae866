import { bytesToHex } from '@noble/hashes/utils.js';
import { sha256 } from '../../crypto/sha256';

/** Tells whose state a file has, without naming the account's key. */
export function accountTag(accountKey: string): string {
  return bytesToHex(sha256(new TextEncoder().encode(accountKey)).slice(0, 16));
}
