import { hex } from '@scure/base';
import type { SecureRandom } from '../../../crypto/secure_random';

/** Answers these bytes, one piece after the other, in place of random ones. */
export function drawnFrom(random: string): SecureRandom {
  let left = hex.decode(random);
  return (length) => {
    if (left.length < length) {
      throw new RangeError('more random bytes than expected');
    }
    const drawn = left.slice(0, length);
    left = left.slice(length);
    return drawn;
  };
}
