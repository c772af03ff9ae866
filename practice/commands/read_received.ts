import type { ReceivedPayment } from '../services/paying_chain';

/** What a practice node answers: JSON makes numbers of small amounts. */
export function readReceived(result: unknown): ReceivedPayment[] {
  const payments = result as readonly (ReceivedPayment & { readonly amount: bigint | number })[];
  return payments.map((payment) => ({ ...payment, amount: BigInt(payment.amount) }));
}
