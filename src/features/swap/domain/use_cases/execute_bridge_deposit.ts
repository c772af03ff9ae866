/*
 * Chooses the Tron or the Ethereum service for a deposit, lets one deposit run at a time for each
 * payment, and turns what the service throws into a typed failure. `call` keeps the promise of a
 * running deposit under its `payment` object and forgets it once it settles, so a later deposit
 * with the same payment runs anew.
 */
import { failureOf } from '#/core/error/failure_of';
import { type Failure, UnexpectedFailure } from '#/core/error/failures';
import { attempt, type Result } from '#/core/error/result';
import { TransactionFailure } from '#/core/error/transaction_errors';
import type { Payment } from '#/core/payments/payment';
import { token } from '#/toolkit/locator';
import {
  type BridgeDeposit,
  BridgeDepositBelowMarketException,
  type BridgeDepositReceipt,
  type BridgeDepositService,
  BridgeDepositUncertainException,
} from '../bridge/bridge_deposit';
import {
  BridgeDepositBelowMarketFailure,
  BridgeDepositUncertainFailure,
} from '../bridge/bridge_deposit_failures';
import { TindralDollarBridge } from '../bridge/tindral_dollar_bridge';

/** Pays a swap into the dollar bridge from the wallet in whose session it was confirmed. */
export class ExecuteBridgeDeposit {
  readonly #services: Readonly<Record<'ethereum' | 'tron', BridgeDepositService>>;
  /**
   * Keyed by the identity of the payment object, so a copied deposit that carries the same
   * `payment` still joins the running one.
   */
  readonly #underWay = new WeakMap<Payment, Promise<Result<BridgeDepositReceipt>>>();

  constructor(services: Readonly<Record<'ethereum' | 'tron', BridgeDepositService>>) {
    this.#services = services;
  }

  /** A second call joins the first: no wallet would know that the two are the same, because each has a new note. */
  call(deposit: BridgeDeposit): Promise<Result<BridgeDepositReceipt>> {
    const { payment } = deposit;
    const running = this.#underWay.get(payment);
    if (running) {
      return running;
    }
    // The entry goes on success and on failure alike; otherwise later calls with this payment
    // would get the old result. `finally` runs its callback asynchronously, so the delete cannot
    // come before the `set` below.
    const execution = this.#execute(deposit).finally(() => this.#underWay.delete(payment));
    this.#underWay.set(payment, execution);
    return execution;
  }

  #execute(deposit: BridgeDeposit): Promise<Result<BridgeDepositReceipt>> {
    const { from, to } = deposit;
    // Without a route, Ethereum's service says why there is none.
    const isTron = TindralDollarBridge.depositRouteFor(from, to)?.chain === 'TRON';
    const service = this.#services[isTron ? 'tron' : 'ethereum'];
    return attempt(
      () => service.executeDeposit(deposit),
      (error) => depositFailure(error, deposit),
    );
  }
}

/**
 * The two bridge errors are matched first because their failures carry more than a message: the
 * amount and both values, or the order and transaction ids. `failureOf` takes the rest: a
 * `TypeError`, for one, becomes an `UnexpectedFailure` that begins with 'Bridge deposit failed'.
 */
function depositFailure(error: unknown, { amount }: BridgeDeposit): Failure {
  if (error instanceof BridgeDepositBelowMarketException) {
    return new BridgeDepositBelowMarketFailure(error.message, amount, error.values);
  }
  if (error instanceof BridgeDepositUncertainException) {
    return new BridgeDepositUncertainFailure(error.message, error.orderId, error.txId);
  }
  return failureOf(error, TransactionFailure, 'Bridge deposit failed', UnexpectedFailure);
}

export const executeBridgeDepositToken = token<ExecuteBridgeDeposit>('ExecuteBridgeDeposit');
