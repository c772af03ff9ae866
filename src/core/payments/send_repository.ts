import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { FeeRateEstimates } from '../wallet/fee_rate_estimates';
import type { PendingTransaction } from '../wallet/pending_transaction';
import type { Payment, RecordPayment } from './payment';
import type { TransferRequest } from './transfer_request';

export interface RatePricing {
  /** Zero where the user has no choice of speed. */
  readonly feeRate: number;
  /** Sends all there is of the asset; the result tells how much that is. Default: false. */
  readonly sweep?: boolean;
}

/** The ways out of the wallet that is open at the moment of the call. Null: the payment was given up, or cut short. */
export interface SendRepository {
  /** Whether it builds transfers that are sent later. If not, only `submitTransfer` sends. */
  readonly supportsRatePricing: boolean;
  feeRateEstimates(): Promise<Result<FeeRateEstimates>>;
  buildRatePriced(
    payment: Payment,
    request: TransferRequest,
    pricing: RatePricing,
  ): Promise<Result<PendingTransaction> | null>;
  /** Sends what was built. Gives the transaction's id, or several with ";" between them. So does `submitTransfer`. */
  commitPending(payment: Payment, record: RecordPayment): Promise<Result<string> | null>;
  submitTransfer(
    payment: Payment,
    request: TransferRequest,
    record: RecordPayment,
  ): Promise<Result<string> | null>;
  /** Whether the wallet's chain knows such an address. */
  validateAddress(address: string): Promise<Result<boolean>>;
}

export const sendRepositoryToken = token<SendRepository>('SendRepository');
