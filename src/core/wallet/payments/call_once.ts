import type { DeviceClock } from '#/platform/clock/device_clock';
import { ArrivedPaymentException } from '../../error/transaction_errors';
import type { PaymentUnderWay } from './payment_under_way';

/** Later, what an approval allowed may be spent, and a payment may be meant as a second one. */
const retryMs = 600_000;

interface ContractCalls {
  readonly clock: DeviceClock;
  readonly payments: { readonly all: readonly PaymentUnderWay[] };
}

/**
 * Gives the id of a contract call. Whoever makes exactly the same one again soon after a doubt gets the first one's id.
 * Others learn of the first by an `ArrivedPaymentException`, because their own call has not left.
 */
export async function callOnce(
  { clock, payments }: ContractCalls,
  order: string,
  send: () => Promise<string>,
): Promise<string> {
  try {
    return await send();
  } catch (error) {
    const first =
      error instanceof ArrivedPaymentException && payments.all.find((one) => one.txId === error.txId);
    if (first && first.order === order && clock.now() - first.sentAt < retryMs) {
      return first.txId;
    }
    throw error;
  }
}
