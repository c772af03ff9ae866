/*
 * Makes ids such as `c_0123456789abcdef`: the prefix and 8 random bytes as 16 hex digits.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { secureRandom } from '../crypto/secure_random';

export function generateContactId(): string {
  return `c_${bytesToHex(secureRandom(8))}`;
}
