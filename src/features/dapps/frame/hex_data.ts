/*
 * Checks and converts hex text that starts with 0x; an odd number of digits or a missing prefix
 * gives null, not an exception.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';

const hexData = /^0x(?:[0-9a-fA-F]{2})*$/;

/** "0x" alone is no data. */
export function isHexData(value: unknown): value is string {
  return typeof value === 'string' && hexData.test(value);
}

export function hexDataToBytes(value: unknown): Uint8Array | null {
  return isHexData(value) ? hexToBytes(value.slice(2)) : null;
}

export function bytesToHexData(bytes: Uint8Array): string {
  return `0x${bytesToHex(bytes)}`;
}
