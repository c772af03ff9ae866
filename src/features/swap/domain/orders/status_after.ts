import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import type { PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import { TindralDollarBridge } from '../bridge/tindral_dollar_bridge';
import type { ProviderOrder } from './provider_order';

/**
 * How far an order is, for all screens. The bridge says "confirming" also of deposits into its contracts that it has never
 * heard of, so that counts only once the wallet knows that it has paid.
 */
export function statusAfter(
  before: SwapOrderStatus,
  { id, status: said }: Pick<ProviderOrder, 'id' | 'status'>,
  deposit: PaymentStanding,
): SwapOrderStatus {
  const status = SwapOrderStatus.after(before, said);
  const isPaid = deposit.kind === 'sent' && deposit.txId !== '';
  if (status !== 'confirming' || isPaid || !TindralDollarBridge.isDepositOrderId(id)) {
    return status;
  }
  // One that has failed on its chain was told as sent before, and is nothing to wait for.
  return before === 'confirming' && deposit.kind === 'unsent' ? 'waiting' : before;
}
