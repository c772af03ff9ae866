import type { DeviceClock } from '#/platform/clock/device_clock';
import type { PendingTransaction } from '../pending_transaction';
import type { PaymentWish } from './payment_under_way';
import { whileWanted } from './while_wanted';

/** For what nobody reviews: builds it and sends it, unless the device has slept for long in between. */
export async function payAtOnce(
  wish: Pick<PaymentWish, 'until'>,
  clock: DeviceClock,
  build: () => Promise<Pick<PendingTransaction, 'commit' | 'discard'>>,
): Promise<string> {
  const requireWanted = whileWanted(wish, clock);
  const payment = await build();
  try {
    requireWanted();
  } catch (error) {
    await payment.discard();
    throw error;
  }
  return payment.commit();
}
