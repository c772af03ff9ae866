import { base64urlnopad } from '@scure/base';
import { type SecureRandom, secureRandom } from '../../crypto/secure_random';

/** What the backup calls this device: it says nothing about it. */
export function newDevicePseudonym(random: SecureRandom = secureRandom): string {
  return `dev_${base64urlnopad.encode(random(12))}`;
}
