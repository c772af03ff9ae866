import { base58 } from '@scure/base';
import { secureRandom } from '../../crypto/secure_random';

/** An address that nobody controls, as the recipient when only a fee is asked for. */
export function unusedSolanaAddress(): string {
  return base58.encode(secureRandom(32));
}
