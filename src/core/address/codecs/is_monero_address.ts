import { ed25519 } from '@noble/curves/ed25519.js';
import { equalBytes } from '@noble/curves/utils.js';
import { base58xmr } from '@scure/base';
import { keccak256 } from '../../crypto/keccak256';

/** The first byte of an address on the main network: of a main one, one with a payment id, and a subaddress. */
const marks = [18, 19, 42];
const keyLength = 32;
const paymentIdLength = 8;
const checksumLength = 4;

/** Without blanks around it. */
export function isMoneroAddress(address: string): boolean {
  const bytes = decode(address);
  const kind = marks.indexOf(bytes[0] ?? -1);
  const paymentId = kind === 1 ? paymentIdLength : 0;
  if (kind < 0 || bytes.length !== 1 + 2 * keyLength + paymentId + checksumLength) {
    return false;
  }
  const checksum = keccak256(bytes.subarray(0, -checksumLength)).subarray(0, checksumLength);
  return (
    equalBytes(checksum, bytes.subarray(-checksumLength)) &&
    isPoint(bytes.subarray(1, 1 + keyLength)) &&
    isPoint(bytes.subarray(1 + keyLength, 1 + 2 * keyLength))
  );
}

function decode(address: string): Uint8Array {
  try {
    return base58xmr.decode(address);
  } catch {
    // It has other characters or an impossible length.
    return new Uint8Array();
  }
}

function isPoint(key: Uint8Array): boolean {
  try {
    ed25519.Point.fromBytes(key);
    return true;
  } catch {
    return false;
  }
}
