import { base64urlnopad } from '@scure/base';
import { secureRandom } from '../../crypto/secure_random';

/** What the backup calls this device: it says nothing about it. */
export function newDevicePseudonym(): string {
  return `dev_${base64urlnopad.encode(secureRandom(12))}`;
}
