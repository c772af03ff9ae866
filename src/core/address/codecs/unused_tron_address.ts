import { secureRandom } from '../../crypto/secure_random';
import { tronAddressOf } from './tron_address';

/** Stands in for a recipient where only the fee matters. Nobody has its key. */
export function unusedTronAddress(): string {
  return tronAddressOf(secureRandom(20));
}
