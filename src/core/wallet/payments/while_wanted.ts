import type { DeviceClock } from '#/platform/clock/device_clock';
import { OutdatedTransactionException } from '../../error/transaction_errors';
import { isLate, type PaymentWish } from './payment_under_way';

/**
 * For what is signed after somebody's yes: the device can have slept since. Call it at the yes, and what it gives whenever
 * something new has been signed or is about to be. That throws when nobody waits for the payment any more.
 */
export function whileWanted({ until }: Pick<PaymentWish, 'until'>, clock: DeviceClock): () => void {
  const sentAt = clock.now();
  return () => {
    if (isLate({ until, sentAt, isUnclear: true }, clock.now())) {
      throw new OutdatedTransactionException('Too much time has passed since the payment was confirmed');
    }
  };
}
