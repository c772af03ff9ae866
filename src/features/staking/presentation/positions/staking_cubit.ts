import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import type { Payment } from '#/core/payments/payment';
import { toldFailure } from '#/core/session/told_failure';
import { AppLogger } from '#/core/utils/logger';
import type { StakePosition } from '#/core/wallet/staking_snapshot';
import type { StakingOps } from '#/core/wallet/wallet_capabilities';
import { StakingMessages } from '#/l10n/staking_messages';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { sessionStakingAsset } from '../../domain/session_staking_asset';
import { canWithdraw, StakeActionPlan } from '../../domain/stake_action_plan';
import { stakingFailureOf } from '../../domain/staking_failure_of';
import { StakingState } from './staking_state';

interface StakingParts {
  readonly wallet: Pick<StakingOps, 'stakingSnapshot' | 'buildUnstake' | 'buildWithdraw'>;
  readonly payment: Payment;
  /** Dollars for one SOL; null when nobody knows. */
  readonly readPrice: () => Promise<number | null>;
}

/** The chain settles a few seconds after a send. */
const followUpDelaysMs = [3_000, 12_000];

/** The stakes of the open wallet, and what the user does with them. */
export class StakingCubit extends Cubit<StakingState> {
  readonly #parts: StakingParts;
  #timers: readonly Cancel[] = [];
  #refresh: Promise<void> | null = null;

  constructor(parts: StakingParts) {
    super(StakingState.initial);
    this.#parts = parts;
  }

  async start(): Promise<void> {
    await this.showCached();
    if (!this.isClosed) {
      void this.#readPrice();
      await this.refresh();
    }
  }

  /** Asks the network. Whoever calls it meanwhile waits for the same answer. */
  refresh(): Promise<void> {
    this.#refresh ??= this.#askNetwork().finally(() => {
      this.#refresh = null;
    });
    return this.#refresh;
  }

  /** What the wallet knows without asking. */
  async showCached(): Promise<void> {
    try {
      this.#change({ snapshot: await this.#parts.wallet.stakingSnapshot() });
    } catch (error) {
      this.#log('cached read', error);
    }
  }

  /** After a step that changes the stakes, or may have done so. */
  followUp(): void {
    if (this.isClosed) {
      return;
    }
    void this.showCached();
    const timers = followUpDelaysMs.map((delayMs) => startTimer(delayMs, () => void this.refresh()));
    this.#timers = [...this.#timers, ...timers];
  }

  /** Builds what can be done with the position now, and shows it as `plan`. */
  async prepare(position: StakePosition): Promise<void> {
    const { preparing, submitting } = this.state;
    if (preparing !== null || submitting) {
      return;
    }
    this.dismissPlan();
    this.#change({ preparing: position.address, failure: null });
    const { payment, wallet } = this.#parts;
    try {
      const pending = await payment.build(() =>
        canWithdraw(position)
          ? wallet.buildWithdraw(position.address)
          : wallet.buildUnstake(position.address),
      );
      this.#change({ preparing: null, plan: pending && new StakeActionPlan({ position, pending }) });
    } catch (error) {
      this.#change({ preparing: null, failure: stakingFailureOf(error, sessionStakingAsset()) });
    }
  }

  /** Sends the plan. It is gone afterwards, whatever came of it. */
  async confirm(): Promise<void> {
    const { plan, submitting } = this.state;
    if (!plan || submitting) {
      return;
    }
    const { payment } = this.#parts;
    this.#change({ submitting: true, failure: null });
    const outcome = await payment.send();
    payment.discard();
    if (outcome.kind === 'cutShort') {
      return;
    }
    const failure = 'error' in outcome ? stakingFailureOf(outcome.error, sessionStakingAsset()) : null;
    const notice = plan.withdraws ? 'withdrawalSent' : 'unstakeSent';
    payment.tellWhoLeft(toldFailure(failure)?.localizedMessage() ?? StakingMessages[notice]);
    this.#change({ submitting: false, plan: null, ...(failure ? { failure } : { notice }) });
    if (!failure || failure instanceof BroadcastUncertainFailure) {
      this.followUp();
    }
  }

  /** For a sheet that closed: another plan than its own stays. So does one that is being sent. */
  dismissPlan(plan = this.state.plan): void {
    if (plan && plan === this.state.plan && !this.state.submitting) {
      this.#parts.payment.discard();
      this.#change({ plan: null });
    }
  }

  noticeShown(): void {
    this.#change({ notice: null, failure: null });
  }

  override close(): void {
    for (const cancel of this.#timers) {
      cancel();
    }
    this.#parts.payment.leave();
    super.close();
  }

  async #askNetwork(): Promise<void> {
    this.#change({ refreshing: true });
    try {
      const snapshot = await this.#parts.wallet.stakingSnapshot({ refresh: true });
      this.#change({ snapshot, refreshing: false, refreshFailed: false });
    } catch (error) {
      this.#log('refresh', error);
      this.#change({ refreshing: false, refreshFailed: true });
    }
  }

  async #readPrice(): Promise<void> {
    try {
      this.#change({ usdPrice: await this.#parts.readPrice() });
    } catch {
      // The screen does without dollars.
    }
  }

  /** The end of the session makes every read fail. */
  #log(what: string, error: unknown): void {
    if (!this.isClosed) {
      AppLogger.w(`Staking: ${what} failed: ${error}`);
    }
  }

  #change(changes: Partial<StakingState>): void {
    this.emit(this.state.copyWith(changes));
  }
}
