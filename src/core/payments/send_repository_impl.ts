/*
 * Connects payments with the engine of the open wallet and gives every outcome as a Result, or
 * null where a payment was given up or cut short. Transfers go one of two ways: buildRatePriced
 * and later commitPending on the same Payment, or submitTransfer, which does both at once. Errors
 * of the engine pass through sendFailureOf with the step they came from, as that decides how they
 * are told.
 */
import { WalletFailure } from '../error/failures';
import { attempt, fail, ok, type Result } from '../error/result';
import type { SessionEngineOps } from '../session/session_engine_ops';
import type { FeeRateEstimates } from '../wallet/fee_rate_estimates';
import type { PendingTransaction } from '../wallet/pending_transaction';
import { orderedTransaction } from './ordered_transaction';
import type { Payment, RecordPayment } from './payment';
import type { PaymentOutcome } from './payment_outcome';
import { sendFailureOf, sendSteps } from './send_failure_of';
import type { RatePricing, SendRepository } from './send_repository';
import type { TransferRequest } from './transfer_request';

type SendEngine = Pick<SessionEngineOps, 'ratePriced' | 'submitTransfer' | 'validateAddress'>;

export class SendRepositoryImpl implements SendRepository {
  readonly #engine: SendEngine;

  constructor(engine: SendEngine) {
    this.#engine = engine;
  }

  get supportsRatePricing(): boolean {
    return this.#engine.ratePriced !== null;
  }

  async feeRateEstimates(): Promise<Result<FeeRateEstimates>> {
    // Held in a constant so that the closure below calls the very object that was checked.
    const { ratePriced } = this.#engine;
    return ratePriced
      ? during('estimate', () => ratePriced.estimateFeeRates())
      : fail(new WalletFailure('The open wallet has no fee-rate tiers'));
  }

  async buildRatePriced(
    payment: Payment,
    request: TransferRequest,
    pricing: RatePricing,
  ): Promise<Result<PendingTransaction> | null> {
    const { ratePriced } = this.#engine;
    if (!ratePriced) {
      return fail(new WalletFailure('The open wallet cannot stage transfers'));
    }
    const { amount, asset, comment, destination, options, terms } = request;
    // The request's fee is left out, as pricing carries the rate. Terms that are undefined add
    // nothing to the spread.
    const order = { amount, asset, comment, destination, options, ...terms, ...pricing };
    const built = await during('build', () => payment.build(() => ratePriced.buildRatePricedTransfer(order)));
    // A successful build may still hold null, when the payment was given up. That null is passed
    // on bare, not wrapped in ok.
    return built.ok ? built.value && ok(built.value) : built;
  }

  async commitPending(payment: Payment, record: RecordPayment): Promise<Result<string> | null> {
    // Needs an earlier buildRatePriced with this same payment, whose transaction is what gets
    // sent.
    return resultOf(await payment.send(record), 'commit');
  }

  async submitTransfer(
    payment: Payment,
    request: TransferRequest,
    record: RecordPayment,
  ): Promise<Result<string> | null> {
    const { amount, asset, comment, destination, fee, options, terms } = request;
    const order = { amount, assetId: asset.id, comment, destination, fee, options, ...terms };
    // The engine call is wrapped as a transaction, so that a wallet that can't stage transfers
    // goes through the same build and send of the payment.
    const built = await payment.build(async () =>
      orderedTransaction(() => this.#engine.submitTransfer(order)),
    );
    // Null from the build ends it here, and nothing is sent.
    return built && resultOf(await payment.send(record), 'submit');
  }

  validateAddress(address: string): Promise<Result<boolean>> {
    return during('validate', () => this.#engine.validateAddress(address));
  }
}

function during<T>(step: keyof typeof sendSteps, work: () => Promise<T>): Promise<Result<T>> {
  return attempt(work, (error) => sendFailureOf(error, sendSteps[step]));
}

/**
 * A payment's send reports its error inside the outcome, so it is translated here and not by
 * during. Any kind besides 'sent' and 'cutShort' has to carry an error.
 */
function resultOf(outcome: PaymentOutcome, step: 'commit' | 'submit'): Result<string> | null {
  switch (outcome.kind) {
    case 'sent':
      return ok(outcome.txId);
    case 'cutShort':
      return null;
    default:
      return fail(sendFailureOf(outcome.error, sendSteps[step]));
  }
}
