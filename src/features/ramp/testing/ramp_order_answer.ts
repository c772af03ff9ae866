import { RampOrder } from '../domain/ramp_order';
import type { RampOrderRecord } from '../domain/ramp_order_record';

/** What the proxy says of a sale: it waits for its coins, unless said otherwise. */
export function rampOrderAnswer(
  { amount, code, externalTransactionId, flow }: RampOrderRecord,
  deposit: string | null,
  changes: Partial<Record<keyof RampOrder, unknown>> = {},
): RampOrder {
  return RampOrder.fromJson({
    flow,
    externalTransactionId,
    state: 'awaitingDeposit',
    id: 'mp-1',
    cryptoCode: code,
    cryptoAmount: amount,
    deposit: deposit && { address: deposit },
    ...changes,
  });
}
