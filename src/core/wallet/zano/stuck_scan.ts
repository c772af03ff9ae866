/*
 * Counts the polls in which the engine stands at height 0 with nothing loaded, and turns long
 * counts into remedies or a failure. `judge` is meant to run once per poll: it first lets `#help`
 * start the refresh loop again or change the node, then asks `#isBeyondHelp` whether to give up.
 * The two count separately, yet share `#hasFailedOver`, so a wallet with no pending restore is
 * given up only after a failover.
 */
import { AppLogger } from '../../utils/logger';
import { FailedSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';
import { type EngineStatus, isStuckAtZeroHeight, isUnscannableEmptyCache } from './engine_status';
import type { RestoreScan } from './restore_scan';
import { scanningAt } from './synced_confirmation';

const rekickEvery = 8;
/**
 * Without a pending restore the re-kicks come at idle polls 8, 16 and 24, and the failover at poll
 * 25.
 */
const mostRekicks = 3;
/**
 * 75 re-kicks, 8 polls apart, fill 600 polls, as long as `emptyCacheWindowAfterRestore`.
 */
const mostRekicksAfterRestore = 75;
const emptyCacheWindow = 30;
const emptyCacheWindowAfterRestore = 600;

/** What can be done for a scan that doesn't begin. */
export interface ScanRemedies {
  readonly isRecovering: boolean;
  /** Starts the engine's refresh loop again. */
  rekick(): Promise<void>;
  /** Goes to another node. */
  failOver(): Promise<void>;
}

/** Helps a wallet whose scan never leaves height 0, and says so when nothing helps. */
export class StuckScan {
  readonly #restoreScan: RestoreScan;
  readonly #remedies: ScanRemedies;
  #zeroHeightPolls = 0;
  #rekicks = 0;
  #hasFailedOver = false;
  #emptyCachePolls = 0;

  constructor(restoreScan: RestoreScan, remedies: ScanRemedies) {
    this.#restoreScan = restoreScan;
    this.#remedies = remedies;
  }

  forget(): void {
    this.#zeroHeightPolls = 0;
    this.#rekicks = 0;
    this.#hasFailedOver = false;
    this.#emptyCachePolls = 0;
  }

  /** `isActive`: the engine has loaded something lately, so the scan may yet begin. */
  judge(status: SyncStatus, engine: EngineStatus, isActive: boolean): SyncStatus {
    const isStuck = isStuckAtZeroHeight(engine);
    if (isStuck && !isActive) {
      this.#help(engine);
    } else {
      this.#zeroHeightPolls = 0;
    }
    // Within `judge`, only a height above 0 gives the re-kicks and the failover back. Activity at
    // height 0 restarts the poll count but not these.
    if (engine.walletHeight > 0) {
      this.#rekicks = 0;
      this.#hasFailedOver = false;
    }
    // Comes after `#help`, so a failover begun in this poll already counts.
    if (this.#isBeyondHelp(engine, isActive)) {
      this.#restoreScan.end('empty-cache failure window expired');
      return new FailedSyncStatus(
        "This wallet's local data cannot be synced and must be restored from your recovery seed.",
      );
    }
    return isStuck && isActive && status instanceof SyncingSyncStatus ? scanningAt(engine.progress) : status;
  }

  #help({ walletState, isInLongRefresh }: EngineStatus): void {
    const { isPending } = this.#restoreScan;
    this.#zeroHeightPolls += 1;
    const canRekick = this.#rekicks < (isPending ? mostRekicksAfterRestore : mostRekicks);
    if (canRekick && this.#zeroHeightPolls % rekickEvery === 0) {
      this.#rekicks += 1;
      AppLogger.w(
        `ZanoFfiWallet: wallet idle at height 0 for ${this.#zeroHeightPolls} polls (state=${walletState} longRefresh=${isInLongRefresh} syncSpeed=0) — auto re-kicking the refresh loop (auto-rescan ${this.#rekicks})`,
      );
      void this.#remedies.rekick();
    } else if (!canRekick && !isPending && !this.#hasFailedOver && !this.#remedies.isRecovering) {
      // Set before the call, so later polls don't fail over again. The new node gets 3 re-kicks of
      // its own, counted from 0.
      this.#hasFailedOver = true;
      this.#zeroHeightPolls = 0;
      this.#rekicks = 0;
      AppLogger.w(
        'ZanoFfiWallet: height-0 re-kicks exhausted on a fresh wallet — failing over to another node (attempt 1/1)',
      );
      void this.#remedies.failOver();
    }
  }

  #isBeyondHelp(engine: EngineStatus, isActive: boolean): boolean {
    if (!isUnscannableEmptyCache(engine) || isActive) {
      this.#emptyCachePolls = 0;
      return false;
    }
    this.#emptyCachePolls += 1;
    return this.#restoreScan.isPending
      ? this.#emptyCachePolls >= emptyCacheWindowAfterRestore
      : this.#emptyCachePolls >= emptyCacheWindow && this.#hasFailedOver;
  }
}
