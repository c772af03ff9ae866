/*
 * Keeps whether a shield of transparent funds is on offer and whether one is running. First start
 * reads the balance and sets the offer; then shield stages a transaction, has the caller confirm
 * it, sends it and returns a message. All of this goes through one payment, which is left when the
 * cubit closes. The end of the payment's session closes the cubit too.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import { ZcashProtocol } from '#/core/money/coin_protocol';
import type { Payment } from '#/core/payments/payment';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import { poolFailure } from '#/features/home/domain/pool_failure';
import { ShieldPlan } from '#/features/home/domain/shield_plan';
import { PoolMessages } from '#/l10n/pool_messages';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { Value } from '#/toolkit/value';

class ReceiptShieldState extends Value<{
  /** There are transparent funds worth a shield. */
  readonly isOffered: boolean;
  /**
   * True from the tap until the shield has ended, whichever way. Meanwhile another call of shield
   * returns null at once.
   */
  readonly isBusy: boolean;
}> {}

/**
 * What the user is asked to confirm. Its amount and fee are those of the staged transaction.
 */
interface PreparedShield {
  readonly coin: CoinType;
  readonly plan: ShieldPlan;
}

/** Shields the open wallet's transparent funds, from the page of a payment that brought some of them. */
export class ReceiptShield extends Cubit<ReceiptShieldState> {
  /** Null: no wallet is open. */
  readonly #payment: Payment | null;
  readonly #cancelSession: Cancel | undefined;

  constructor(payment: Payment | null) {
    super(new ReceiptShieldState({ isOffered: false, isBusy: false }));
    this.#payment = payment;
    this.#cancelSession = payment?.session.onEnd(() => this.close());
  }

  override close(): void {
    // Stops listening first, so that the end of the session does not call close again.
    this.#cancelSession?.();
    this.#payment?.leave();
    super.close();
  }

  async start(): Promise<void> {
    // Without this capability nothing is read, and the offer stays off as it began.
    const pools = capabilityOf(this.#payment?.session.wallet ?? null, 'PoolBalancesOps');
    if (!pools) {
      return;
    }
    try {
      const funds = await pools.unshieldedBalance();
      // The minimum itself is enough: at 100,000 units, a balance of 100,000 is offered and 99,999
      // is not.
      this.emit(this.state.copyWith({ isOffered: funds >= ZcashProtocol.shieldMinimumAtomic }));
    } catch (error) {
      AppLogger.w(`Receipt detail: transparent balance read failed: ${error}`);
    }
  }

  /** Gives what the user is to be told, if anything. That holds also when they have left the page meanwhile. */
  async shield(confirm: (shield: PreparedShield) => Promise<boolean>): Promise<string | null> {
    const payment = this.#payment;
    if (this.state.isBusy || !payment) {
      return null;
    }
    // Set before the first await, so that a second tap cannot stage another shield.
    this.emit(this.state.copyWith({ isBusy: true }));
    const message = await this.#shield(payment, confirm).catch((error) => {
      AppLogger.w(`Receipt detail: shield failed: ${error}`);
      return poolFailure(error).localizedMessage();
    });
    // Reached after a refusal, a failure and a success alike, since the catch above turns an error
    // into a message. After a send the wallet sees no discard, only its commit.
    payment.discard();
    this.emit(this.state.copyWith({ isBusy: false }));
    // Once the session has ended, nothing is told about its wallet.
    return payment.session.isOpen ? message : null;
  }

  /**
   * Stages, asks, then sends. It gives null where there is nothing to tell: no capability, nothing
   * staged, a refusal, a closed page or a send that was cut short. Errors are thrown, and shield
   * puts them into words.
   */
  async #shield(
    payment: Payment,
    confirm: (shield: PreparedShield) => Promise<boolean>,
  ): Promise<string | null> {
    const { wallet } = payment.session;
    const shields = capabilityOf(wallet, 'ShieldFundsOps');
    const staged = shields && (await payment.build(() => shields.stageShield()));
    if (!staged) {
      return null;
    }
    const { coin } = wallet;
    const { amount, fee } = staged;
    const isWanted = await confirm({ coin, plan: new ShieldPlan({ amount, fee }) });
    // The page may have closed while the shield was built or the question was open. This is the
    // last point where that stops the send.
    if (!isWanted || this.isClosed) {
      return null;
    }
    const outcome = await payment.send();
    // The payment hands a failed send back as a value. Thrown, it takes the same way as an error
    // from staging.
    if ('error' in outcome) {
      throw outcome.error;
    }
    if (outcome.kind === 'cutShort') {
      return null;
    }
    // Only a completed send withdraws the offer; after a refusal or a failure it stays.
    this.emit(this.state.copyWith({ isOffered: false }));
    return PoolMessages.shieldSubmitted(amountText(amount, coin));
  }
}

export const receiptShieldToken = token<ReceiptShield>('ReceiptShield');
