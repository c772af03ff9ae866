import { ScanningSyncStatus, SyncingSyncStatus, type SyncStage, type SyncStatus } from '../sync_status';
import { type EngineStatus, isCaughtUpInLongRefresh } from './engine_status';

interface SyncContext {
  /** The engine has loaded something lately. */
  readonly isActive: boolean;
  /** The engine calls itself synced, but not for long enough to be believed. */
  readonly isConfirming: boolean;
  readonly scanStart: number | null;
}

/** Tells what a sync does at the moment. */
export class SyncStages {
  /** The lowest height of this run. */
  #baseHeight: number | null = null;
  #hasAdvanced = false;
  #hasLoaded = false;
  #lastSpeed = 0;

  forgetRun(): void {
    this.#baseHeight = null;
    this.#hasAdvanced = false;
    this.#hasLoaded = false;
  }

  /** The engine's refresh loop starts anew. */
  forgetLoading(): void {
    this.#hasLoaded = false;
  }

  addTo(status: SyncStatus, engine: EngineStatus, context: SyncContext): SyncStatus {
    if (engine.syncSpeed > 0 || !context.isActive) {
      this.#lastSpeed = Math.max(engine.syncSpeed, 0);
    }
    if (!(status instanceof SyncingSyncStatus || status instanceof ScanningSyncStatus)) {
      return status;
    }
    this.#note(engine);
    return status.withDetail({
      stage: this.#stage(engine, context.isConfirming),
      downloadSpeed: this.#lastSpeed,
      walletHeight: engine.walletHeight,
      daemonHeight: engine.daemonHeight,
      scanStartHeight: this.#baseHeight || context.scanStart,
    });
  }

  #note({ walletHeight, syncSpeed }: EngineStatus): void {
    if (this.#baseHeight === null || walletHeight < this.#baseHeight) {
      this.forgetRun();
      this.#baseHeight = walletHeight;
    }
    this.#hasAdvanced ||= walletHeight > this.#baseHeight;
    this.#hasLoaded ||= syncSpeed > 0;
  }

  #stage(engine: EngineStatus, isConfirming: boolean): SyncStage {
    if (isConfirming || isCaughtUpInLongRefresh(engine)) {
      return 'updatingBalance';
    }
    if (this.#hasAdvanced) {
      return 'checkingBlocks';
    }
    return this.#hasLoaded ? 'gettingBlocks' : 'waitingForBlocks';
  }
}
