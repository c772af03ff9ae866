/*
 * Lets one wallet switch run at a time and decides how its start is shown. `start` answers
 * synchronously: either the session gets a pending switch and the result is handled in the
 * background, or the caller receives a promise to wait for. Both ways go through `#switch`, which
 * adds the time limit and turns throws into failures. `#switchingTo` is held from the start until
 * that returns, and turns away other starts meanwhile.
 */
import { WalletFailure } from '#/core/error/failures';
import { fail, type Result } from '#/core/error/result';
import type { WalletRegistry } from '#/core/registry/wallet_registry';
import type { FailedWalletSwitch } from '#/core/session/failed_wallet_switch';
import { PendingSwitch } from '#/core/session/pending_switch';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { PhaseTimer } from '#/core/utils/phase_timer';
import { token } from '#/toolkit/locator';
import type { BroadcastStream, Stream } from '#/toolkit/stream';
import { withTimeLimit } from '#/toolkit/timers';
import type { SwitchActiveWallet } from './switch_active_wallet';

/**
 * Milliseconds; 15 s longer than the 60 s that `WalletOpening` allows itself.
 */
const longestWait = 75_000;

/** Screens show the wallet already while it opens; a failure arrives on `failures`. */
export interface WalletSwitchOptimistic {
  readonly kind: 'optimistic';
}

/** The caller waits for the result and tells the user. */
export interface WalletSwitchBlocking {
  readonly kind: 'blocking';
  readonly result: Promise<Result<void>>;
}

/** Another switch is in progress, and nothing was started. */
export interface WalletSwitchBusy {
  readonly kind: 'busy';
}

export type WalletSwitchStart = WalletSwitchOptimistic | WalletSwitchBlocking | WalletSwitchBusy;

interface WalletSwitchParts {
  readonly switchActiveWallet: Pick<SwitchActiveWallet, 'call'>;
  readonly session: WalletSessionManager;
  readonly registry: WalletRegistry;
  readonly failures: BroadcastStream<FailedWalletSwitch>;
}

/** Starts one switch at a time, and shows the new wallet at once where that is as good as sure to succeed. */
export class WalletSwitchController {
  readonly #parts: WalletSwitchParts;
  /**
   * Id of the switch in progress, null when idle. Both finishing methods must reset it, or each
   * later start would be answered with busy.
   */
  #switchingTo: string | null = null;

  constructor(parts: WalletSwitchParts) {
    this.#parts = parts;
  }

  get failures(): Stream<FailedWalletSwitch> {
    return this.#parts.failures;
  }

  start(walletId: string): WalletSwitchStart {
    const { registry, session } = this.#parts;
    if (this.#switchingTo !== null) {
      // While A is shown as pending, a second tap on A gets `optimistic` again and a tap on B gets
      // `busy`. If A was started as blocking, it has no pending switch, so a second tap on A is
      // `busy` as well.
      const isShown = this.#switchingTo === walletId && this.#isPending(walletId);
      return { kind: isShown ? 'optimistic' : 'busy' };
    }
    this.#switchingTo = walletId;
    const timer = new PhaseTimer();
    const record = registry.byId(walletId);
    // A wallet missing from the registry, one with an unfinished restore, or a session not
    // unlocked with the PIN takes the blocking way.
    if (record && !record.restorePending && session.unlockedWith === 'pin') {
      // Set before the switch runs, so the session already names the new wallet when `start`
      // returns.
      session.beginPendingSwitch(new PendingSwitch({ walletId, coin: record.coin }));
      void this.#finishOptimistic(walletId, timer);
      return { kind: 'optimistic' };
    }
    return { kind: 'blocking', result: this.#finishBlocking(walletId, timer) };
  }

  async #finishOptimistic(walletId: string, timer: PhaseTimer): Promise<void> {
    const { failures, session } = this.#parts;
    const result = await this.#switch(walletId, timer);
    // Has to be read before the pending switch is ended below. It is false if the session dropped
    // it or moved on to another wallet, and then the failure is only logged, not emitted.
    const wasPending = this.#isPending(walletId);
    this.#switchingTo = null;
    session.endPendingSwitch(walletId);
    if (result.ok) {
      AppLogger.i(`perf.switch.ui tapToLive=${timer.totalMs}ms`);
    } else if (wasPending) {
      failures.emit({ walletId, message: result.failure.message });
    } else {
      AppLogger.i('Wallet switch: failed after the app had turned away from it.');
    }
  }

  async #finishBlocking(walletId: string, timer: PhaseTimer): Promise<Result<void>> {
    const result = await this.#switch(walletId, timer);
    this.#switchingTo = null;
    if (result.ok) {
      AppLogger.i(`perf.switch.ui tapToHome=${timer.totalMs}ms`);
    }
    return result;
  }

  /** Never throws. After the longest wait the switch itself goes on, and may still succeed. */
  async #switch(walletId: string, timer: PhaseTimer): Promise<Result<void>> {
    const notOpened = fail(new WalletFailure("Couldn't open that wallet. Please try again."));
    // Stays `failed` for a refusal and for a throw; only the time limit changes it, so the log
    // tells them apart although the user reads the same message as for a throw.
    let outcome = 'failed';
    let result: Result<void>;
    try {
      result = await withTimeLimit(this.#parts.switchActiveWallet.call(walletId), longestWait, () => {
        outcome = 'timedOut';
        return notOpened;
      });
    } catch (error) {
      AppLogger.w(`Wallet switch: the switch threw (${errorType(error)}).`);
      result = notOpened;
    }
    if (!result.ok) {
      AppLogger.i(`perf.switch.ui ${outcome} after=${timer.totalMs}ms`);
    }
    return result;
  }

  #isPending(walletId: string): boolean {
    return this.#parts.session.pendingSwitch.value?.walletId === walletId;
  }
}

export const walletSwitchControllerToken = token<WalletSwitchController>('WalletSwitchController');
