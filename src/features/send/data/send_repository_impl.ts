/*
 * Passes sending, fee estimates and address checks on to the engine of the open wallet and turns
 * whatever it throws into a failed result. Staged transfers are built first and committed later
 * through the pending transaction itself, while the direct way submits in one call. Fee rates and
 * staging exist only where the engine has a rate-priced part.
 */
import { WalletFailure } from '#/core/error/failures';
import { attempt, fail, type Result } from '#/core/error/result';
import type { SessionEngineOps } from '#/core/session/session_engine_ops';
import type { FeeRateEstimates } from '#/core/wallet/fee_rate_estimates';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { RatePricing, SendRepository } from '../domain/send_repository';
import type { TransferRequest } from '../domain/transfer_request';
import { sendFailureOf, sendSteps } from './send_failure_of';

type SendEngine = Pick<SessionEngineOps, 'ratePriced' | 'submitTransfer' | 'validateAddress'>;

export class SendRepositoryImpl implements SendRepository {
  readonly #engine: SendEngine;

  constructor(engine: SendEngine) {
    this.#engine = engine;
  }

  /**
   * Callers can ask this first; without that part, estimating and building give a failure instead
   * of throwing.
   */
  get supportsRatePricing(): boolean {
    return this.#engine.ratePriced !== null;
  }

  async feeRateEstimates(): Promise<Result<FeeRateEstimates>> {
    // Held in a constant so that the null check still applies inside the callback.
    const { ratePriced } = this.#engine;
    return ratePriced
      ? during('estimate', () => ratePriced.estimateFeeRates())
      : fail(new WalletFailure('The open wallet has no fee-rate tiers'));
  }

  async buildRatePriced(request: TransferRequest, pricing: RatePricing): Promise<Result<PendingTransaction>> {
    const { ratePriced } = this.#engine;
    const { amount, asset, comment, destination, options } = request;
    // Carries the whole asset and the chosen pricing, whereas a direct transfer takes the asset's
    // id and the request's fee.
    const order = { amount, asset, comment, destination, options, ...pricing };
    return ratePriced
      ? during('build', () => ratePriced.buildRatePricedTransfer(order))
      : fail(new WalletFailure('The open wallet cannot stage transfers'));
  }

  commitPending(transaction: PendingTransaction): Promise<Result<string>> {
    return during('commit', () => transaction.commit());
  }

  submitTransfer(request: TransferRequest): Promise<Result<string>> {
    const { amount, asset, comment, destination, fee, options } = request;
    const order = { amount, assetId: asset.id, comment, destination, fee, options };
    return during('submit', () => this.#engine.submitTransfer(order));
  }

  validateAddress(address: string): Promise<Result<boolean>> {
    return during('validate', () => this.#engine.validateAddress(address));
  }
}

/**
 * The step picks the entry of sendSteps that goes into translating the error, so the same error
 * can be told apart by where it happened.
 */
function during<T>(step: keyof typeof sendSteps, work: () => Promise<T>): Promise<Result<T>> {
  return attempt(work, (error) => sendFailureOf(error, sendSteps[step]));
}
