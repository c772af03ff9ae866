import type { Result } from '#/core/error/result';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import { token } from '#/toolkit/locator';
import type { PrivatePayPayout } from './private_pay_payout';
import type { PrivatePayQuote } from './private_pay_quote';

export interface NewPrivatePayment {
  readonly payout: PrivatePayPayout;
  /** What is to arrive. */
  readonly amount: bigint;
  /** What that costs by the last quote, in tdUSD. */
  readonly cost: bigint;
  readonly address: string;
}

/** The dollar bridge, as far as it pays others. Never throws. */
export interface PrivatePayRepository {
  quote(amount: bigint, payout: PrivatePayPayout): Promise<Result<PrivatePayQuote>>;
  /** Whoever gets an order may pay it, and need not. */
  open(payment: NewPrivatePayment): Promise<Result<ProviderOrder>>;
  /** The deposit's id is empty while it isn't known. */
  status(orderId: string, payout: PrivatePayPayout, depositTxId: string): Promise<Result<ProviderOrder>>;
}

export const privatePayRepositoryToken = token<PrivatePayRepository>('PrivatePayRepository');
