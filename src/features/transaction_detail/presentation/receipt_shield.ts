import type { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import { ZcashProtocol } from '#/core/money/coin_protocol';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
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
  readonly isBusy: boolean;
}> {}

interface PreparedShield {
  readonly coin: CoinType;
  readonly plan: ShieldPlan;
}

/** Shields the open wallet's transparent funds, from the page of a payment that brought some of them. */
export class ReceiptShield extends Cubit<ReceiptShieldState> {
  readonly #wallet: WalletSessionManager['wallet'];
  readonly #isSessionOver: () => boolean;
  readonly #cancelSession: Cancel;
  /** Built, and its funds are locked: it has to be sent or discarded. */
  #staged: PendingTransaction | null = null;

  constructor(sessions: WalletSessionManager) {
    super(new ReceiptShieldState({ isOffered: false, isBusy: false }));
    const { generation, wallet } = sessions;
    this.#wallet = wallet;
    this.#isSessionOver = () => sessions.generation !== generation;
    // Heard while the wallet still answers: it closes right afterwards.
    this.#cancelSession = sessions.addListener(() => this.#isSessionOver() && this.close());
  }

  override close(): void {
    this.#cancelSession();
    void this.#discardStaged();
    super.close();
  }

  async start(): Promise<void> {
    const pools = capabilityOf(this.#wallet, 'PoolBalancesOps');
    if (!pools) {
      return;
    }
    try {
      const funds = await pools.unshieldedBalance();
      this.emit(this.state.copyWith({ isOffered: funds >= ZcashProtocol.shieldMinimumAtomic }));
    } catch (error) {
      AppLogger.w(`Receipt detail: transparent balance read failed: ${error}`);
    }
  }

  /** Gives what the user is to be told, if anything. That holds also when they have left the page meanwhile. */
  async shield(confirm: (shield: PreparedShield) => Promise<boolean>): Promise<string | null> {
    if (this.state.isBusy) {
      return null;
    }
    this.emit(this.state.copyWith({ isBusy: true }));
    const message = await this.#shield(confirm);
    this.emit(this.state.copyWith({ isBusy: false }));
    return this.#isSessionOver() ? null : message;
  }

  async #shield(confirm: (shield: PreparedShield) => Promise<boolean>): Promise<string | null> {
    const wallet = this.#wallet;
    const shields = capabilityOf(wallet, 'ShieldFundsOps');
    if (!wallet || !shields) {
      return null;
    }
    try {
      const staged = await shields.stageShield();
      this.#staged = staged;
      const { coin } = wallet;
      const { amount, fee } = staged;
      const isWanted = !this.isClosed && (await confirm({ coin, plan: new ShieldPlan({ amount, fee }) }));
      if (!isWanted || this.isClosed) {
        return null;
      }
      await staged.commit();
      this.emit(this.state.copyWith({ isOffered: false }));
      return PoolMessages.shieldSubmitted(amountText(amount, coin));
    } catch (error) {
      AppLogger.w(`Receipt detail: shield failed: ${error}`);
      return poolFailure(error).localizedMessage();
    } finally {
      await this.#discardStaged();
    }
  }

  async #discardStaged(): Promise<void> {
    const staged = this.#staged;
    this.#staged = null;
    await staged?.discard();
  }
}

export const receiptShieldToken = token<ReceiptShield>('ReceiptShield');
