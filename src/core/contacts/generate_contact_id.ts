import { bytesToHex } from '@noble/hashes/utils.js';
import { type SecureRandom, secureRandom } from '../crypto/secure_random';

export function generateContactId(random: SecureRandom = secureRandom): string {
  return `c_${bytesToHex(random(8))}`;
}
