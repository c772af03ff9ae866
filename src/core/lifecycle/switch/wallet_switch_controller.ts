import { WalletMessages } from '#/l10n/wallet_messages';
import { token } from '#/toolkit/locator';
import type { BroadcastStream, Stream } from '#/toolkit/stream';
import { withTimeLimit } from '#/toolkit/timers';
import { fail, type Result } from '../../error/result';
import type { WalletRecord } from '../../registry/wallet_record';
import type { WalletRegistry } from '../../registry/wallet_registry';
import type { FailedWalletSwitch } from '../../session/failed_wallet_switch';
import { PendingSwitch } from '../../session/pending_switch';
import type { WalletSessionManager } from '../../session/wallet_session_manager';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { WalletRefusedFailure } from '../wallet_refused_failure';
import type { SwitchActiveWallet } from './switch_active_wallet';

const longestWait = 75_000;
const notOpened = fail(new WalletRefusedFailure(WalletMessages.notOpened));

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
      const isShown = this.#switchingTo === walletId && this.#isPending(walletId);
      return { kind: isShown ? 'optimistic' : 'busy' };
    }
    this.#switchingTo = walletId;
    const timer = new PhaseTimer();
    const record = registry.byId(walletId);
    if (record && !record.restorePending && session.unlockedWith === 'pin') {
      void this.#finishOptimistic(record, timer);
      return { kind: 'optimistic' };
    }
    return { kind: 'blocking', result: this.#finishBlocking(walletId, timer) };
  }

  /**
   * Opens the open wallet anew, because its engine has stopped; screens go on showing it. After a failure the wallet may
   * still be there: then the caller tells the user.
   */
  async reopen(walletId: string): Promise<Result<void>> {
    const record = this.#parts.registry.byId(walletId);
    if (this.#switchingTo !== null || !record) {
      return notOpened;
    }
    this.#switchingTo = walletId;
    return this.#finishOptimistic(record, new PhaseTimer());
  }

  async #finishOptimistic({ id, coin }: WalletRecord, timer: PhaseTimer): Promise<Result<void>> {
    const { failures, session } = this.#parts;
    session.beginPendingSwitch(new PendingSwitch({ walletId: id, coin }));
    const result = await this.#switch(id, timer);
    const wasPending = this.#isPending(id);
    this.#switchingTo = null;
    session.endPendingSwitch(id);
    if (result.ok) {
      AppLogger.i(`perf.switch.ui tapToLive=${timer.totalMs}ms`);
    } else if (!wasPending) {
      AppLogger.i('Wallet switch: failed after the app had turned away from it.');
    } else if (session.walletId !== id) {
      failures.emit({ walletId: id, message: result.failure.localizedMessage() });
    }
    return result;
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
