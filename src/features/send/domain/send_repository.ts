import type { Result } from '#/core/error/result';
import type { FeeRateEstimates } from '#/core/wallet/fee_rate_estimates';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { token } from '#/toolkit/locator';
import type { TransferRequest } from './transfer_request';

export interface RatePricing {
  /** Zero where the user has no choice of speed. */
  readonly feeRate: number;
  /** Sends all there is of the asset; the result tells how much that is. Default: false. */
  readonly sweep?: boolean;
}

/** The ways out of the wallet that is open at the moment of the call. */
export interface SendRepository {
  /** Whether it builds transfers that are sent later. If not, only `submitTransfer` sends. */
  readonly supportsRatePricing: boolean;
  feeRateEstimates(): Promise<Result<FeeRateEstimates>>;
  /** Whoever gets a transaction ends it: with `commitPending`, or with its `discard`. */
  buildRatePriced(request: TransferRequest, pricing: RatePricing): Promise<Result<PendingTransaction>>;
  /** Gives the transaction's id, or several with ";" between them. So does `submitTransfer`. */
  commitPending(transaction: PendingTransaction): Promise<Result<string>>;
  submitTransfer(request: TransferRequest): Promise<Result<string>>;
  /** Whether the wallet's chain knows such an address. */
  validateAddress(address: string): Promise<Result<boolean>>;
}

export const sendRepositoryToken = token<SendRepository>('SendRepository');
