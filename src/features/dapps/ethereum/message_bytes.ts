import { utf8ToBytes } from '@noble/hashes/utils.js';
import { hexDataToBytes } from '../frame/hex_data';

/** Pages write a message as it is, or its bytes in hexadecimal. */
export function messageBytes(message: string): Uint8Array {
  return hexDataToBytes(message) ?? utf8ToBytes(message);
}
