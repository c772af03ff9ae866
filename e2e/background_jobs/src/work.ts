/*
 * Does the work of the jobs: one pays or refuses, one never yields, and one fails outside its own
 * promise.
 */
import { RefusedPayment } from './refused_payment';

export interface Payment {
  readonly amount: bigint;
  readonly memo: Uint8Array;
  readonly fees: ReadonlyMap<string, number | null>;
}

export async function pay(payment: Payment): Promise<Payment> {
  // The limit itself still passes: 2^64 is paid, 2^64 + 1 is refused.
  if (payment.amount > 2n ** 64n) {
    throw new RefusedPayment(payment.amount);
  }
  return { ...payment, amount: payment.amount + 1n };
}

export function spin(): never {
  console.info('The job spins.');
  for (;;);
}

export function crash(): Promise<never> {
  // Thrown from a timer, the error is uncaught in the worker and does not reject the promise
  // below, which stays open.
  setTimeout(() => {
    throw new RangeError('out of memory');
  });
  return new Promise(() => {});
}
