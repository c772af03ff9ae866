import { hex } from '@scure/base';
import { secureRandom } from '../../crypto/secure_random';

/** Stands in for a recipient where only the fee matters. Nobody has its key. */
export function unusedEvmAddress(): string {
  return `0x${hex.encode(secureRandom(20))}`;
}
