import { BroadcastUncertainFailure, OutdatedTransactionFailure } from '#/core/error/transaction_errors';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import type { Payment } from '#/core/payments/payment';
import { toldFailure } from '#/core/session/told_failure';
import { AppLogger } from '#/core/utils/logger';
import type { StakeValidator } from '#/core/wallet/staking_snapshot';
import type { StakingOps } from '#/core/wallet/wallet_capabilities';
import { StakingMessages } from '#/l10n/staking_messages';
import { Cubit } from '#/toolkit/bloc';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { stakingFailureOf } from '../../domain/staking_failure_of';
import { StakeFlowState } from './stake_flow_state';

interface StakeFlowParts {
  readonly wallet: Pick<StakingOps, 'stakeValidators' | 'stakingSnapshot' | 'buildStake'>;
  readonly payment: Payment;
  /** Lamports that the wallet can spend; null when it doesn't say. */
  readonly readAvailable: () => Promise<bigint | null>;
  /** Dollars for one SOL; null when nobody knows. */
  readonly readPrice: () => Promise<number | null>;
}

/** A new stake, step by step. The wallet judges the amount, when it builds the transaction. */
export class StakeFlowCubit extends Cubit<StakeFlowState> {
  readonly #parts: StakeFlowParts;

  constructor(parts: StakeFlowParts) {
    super(StakeFlowState.initial);
    this.#parts = parts;
  }

  async start(): Promise<void> {
    void this.#readTerms();
    void this.#readAvailable();
    void this.#readPrice();
    await this.loadValidators();
  }

  async loadValidators(): Promise<void> {
    this.#change({ validatorsFailed: false });
    try {
      this.#change({ validators: await this.#parts.wallet.stakeValidators() });
    } catch (error) {
      this.#log('validators failed', error);
      this.#change({ validatorsFailed: true });
    }
  }

  pick(validator: StakeValidator): void {
    this.#change({ step: 'amount', validator, failure: null });
  }

  amountChanged(amountText: string): void {
    this.#change({ amountText, failure: null });
  }

  /** Builds the stake, with `max` of all that can be staked, and shows what it costs. */
  async review({ max = false } = {}): Promise<void> {
    const { pricing, typedAmount, validator } = this.state;
    const amount = max ? 0n : typedAmount;
    if (!validator || amount === null || pricing) {
      return;
    }
    this.#change({ pricing: true, failure: null });
    const { payment, wallet } = this.#parts;
    try {
      const pending = await payment.build(() => wallet.buildStake({ amount, max, vote: validator.vote }));
      if (!pending) {
        return;
      }
      const amountText = max ? atomicToDecimal(pending.amount, sessionStakingAsset().decimals) : undefined;
      this.#change({ step: 'review', pricing: false, pending, amountText });
    } catch (error) {
      this.#change({ pricing: false, failure: stakingFailureOf(error, sessionStakingAsset()) });
    }
  }

  async confirm(): Promise<void> {
    const { pending, submitting } = this.state;
    if (!pending || submitting) {
      return;
    }
    const { payment } = this.#parts;
    this.#change({ submitting: true, failure: null });
    const outcome = await payment.send();
    if (outcome.kind === 'cutShort') {
      return;
    }
    const failure = 'error' in outcome ? stakingFailureOf(outcome.error, sessionStakingAsset()) : null;
    payment.tellWhoLeft(toldFailure(failure)?.localizedMessage() ?? StakingMessages.staked);
    if (!failure) {
      this.#change({ step: 'done', submitting: false });
      return;
    }
    // What may have arrived, or can't any more, is not offered once more.
    const isOver =
      failure instanceof BroadcastUncertainFailure || failure instanceof OutdatedTransactionFailure;
    this.#change({ submitting: false, failure, ...(isOver && this.#withoutPending()) });
    if (isOver) {
      // The old figure would look as if the stake had not left.
      void this.#readAvailable();
    }
  }

  /** One step back. False when there is none: the page may close. */
  back(): boolean {
    const { pricing, step, submitting } = this.state;
    if (submitting || pricing) {
      return true;
    }
    switch (step) {
      case 'amount':
        this.#change({ step: 'validator', failure: null });
        return true;
      case 'review':
        this.#change({ ...this.#withoutPending(), failure: null });
        return true;
      case 'validator':
      case 'done':
        return false;
    }
  }

  override close(): void {
    this.#parts.payment.leave();
    super.close();
  }

  async #readTerms(): Promise<void> {
    const { wallet } = this.#parts;
    try {
      const known = await wallet.stakingSnapshot();
      const isKnown = known.minimum !== null || this.isClosed;
      const { minimum, epochEndsAt } = isKnown ? known : await wallet.stakingSnapshot({ refresh: true });
      this.#change({ minimum, epochEndsAt });
    } catch (error) {
      this.#log('terms unknown', error);
    }
  }

  async #readAvailable(): Promise<void> {
    try {
      this.#change({ available: await this.#parts.readAvailable() });
    } catch (error) {
      this.#log('balance unknown', error);
    }
  }

  async #readPrice(): Promise<void> {
    try {
      this.#change({ usdPrice: await this.#parts.readPrice() });
    } catch {
      // The steps do without dollars.
    }
  }

  /** The amount again: the stake that was built for it is given up. */
  #withoutPending(): Partial<StakeFlowState> {
    this.#parts.payment.discard();
    return { step: 'amount', pending: null };
  }

  /** The end of the session makes every read fail. */
  #log(what: string, error: unknown): void {
    if (!this.isClosed) {
      AppLogger.w(`Stake: ${what}: ${error}`);
    }
  }

  #change(changes: Partial<StakeFlowState>): void {
    this.emit(this.state.copyWith(changes));
  }
}
