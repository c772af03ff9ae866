import { bytesToHex } from '@noble/hashes/utils.js';
import { sha256 } from '../../crypto/sha256';

/** The name by which Electrum servers know a locking script. */
export function electrumScriptHash(script: Uint8Array): string {
  return bytesToHex(sha256(script).reverse());
}
