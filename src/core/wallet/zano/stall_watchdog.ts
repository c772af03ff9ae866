/*
 * Compares the wallet's height from poll to poll and steps in when a scan stands still. A rise
 * clears the counts; a standstill adds to the count for a connected or a disconnected daemon, and
 * each clears the other. Connected, 60 polls in a row lead to a failover; disconnected, 8 lead to
 * a rebind and, once two rebinds haven't helped, to a failover. Cases where counting polls proves
 * little go to `DeadNodeSuspicion`, which is handed this object as well.
 */
import type { NodeHealthCheck } from '../../nodes/node_failover';
import type { NodeRotation } from '../sync/node_rotation';
import { ConnectingSyncStatus, SyncedSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';
import { DeadNodeSuspicion, deadAfterPolls } from './dead_node_suspicion';
import { type EngineStatus, isUnscannableEmptyCache } from './engine_status';
import type { NodeLink } from './node_link';
import type { NodeRecovery } from './node_recovery';
import type { RestoreScan } from './restore_scan';
import type { ScanRemedies } from './stuck_scan';

/**
 * Counted in polls, so the time they span depends on how often `check` is called.
 */
const connectedStallPolls = 60;
const disconnectedStallPolls = 8;
const rebindsBeforeFailover = 2;

interface WatchdogParts {
  readonly link: NodeLink;
  readonly recovery: NodeRecovery;
  readonly rotation: NodeRotation;
  readonly restoreScan: RestoreScan;
  readonly isReachable: NodeHealthCheck;
}

/** Notices when the scan makes no progress, and gets it going again. */
export class StallWatchdog implements ScanRemedies {
  readonly #parts: WatchdogParts;
  readonly #deadNode: DeadNodeSuspicion;
  /** At the last poll. Null: none since the node was bound. */
  #lastHeight: number | null = null;
  #connectedPolls = 0;
  #disconnectedPolls = 0;
  /**
   * Outlives the single stall: only progress, a status other than scanning, or `onBound` sets it
   * back to 0.
   */
  #rebinds = 0;

  constructor(parts: WatchdogParts) {
    this.#parts = parts;
    this.#deadNode = new DeadNodeSuspicion(parts.link, this, parts.isReachable);
  }

  get isRecovering(): boolean {
    return this.#parts.recovery.isRunning;
  }

  /** Whether a restored wallet has scanned anything yet. */
  get isRestoreAtStart(): boolean {
    return this.#parts.restoreScan.isPending && (this.#lastHeight ?? 0) < 1;
  }

  rekick(): Promise<void> {
    return this.#parts.recovery.rekick();
  }

  /**
   * If the failover throws, `onBound` is not reached and the number of rebinds stays.
   */
  async failOver(): Promise<void> {
    await this.#parts.recovery.failOver();
    this.onBound();
  }

  /** The engine may take long to begin a restored wallet's scan, so that time alone proves nothing then. */
  suspectNode(reason: string): Promise<void> {
    return this.#deadNode.note(this.isRestoreAtStart ? null : reason);
  }

  /** The next polls tell of another node, or of a new start with this one. */
  onBound(): void {
    // With null, the next height is a fresh start and can't be taken for a standstill against the
    // old node's.
    this.#restartCount(null);
    this.#deadNode.drop();
  }

  /** `isActive`: the engine has loaded something lately. */
  async check(engine: EngineStatus, status: SyncStatus, isActive: boolean): Promise<void> {
    const { walletHeight } = engine;
    if (status instanceof SyncingSyncStatus) {
      await this.#checkScan(engine, isActive);
      return;
    }
    // Outside a scan a height that stays put is no stall, but it is kept for comparison when a
    // scan begins.
    this.#restartCount(walletHeight);
    if (status instanceof SyncedSyncStatus) {
      this.#parts.rotation.forget();
    }
    if (status instanceof ConnectingSyncStatus && !isActive) {
      await this.suspectNode(`still connecting after ${deadAfterPolls} polls with no daemon height`);
    } else {
      this.#deadNode.drop();
    }
  }

  async #checkScan(engine: EngineStatus, isActive: boolean): Promise<void> {
    const { walletHeight, isDaemonConnected } = engine;
    const lastHeight = this.#lastHeight;
    this.#lastHeight = walletHeight;
    // The first height after a binding clears the counts but proves no progress, so the rotation
    // is left alone until a later poll shows a rise. A fall from 500 to 400 counts as a
    // standstill, yet 401 is progress after it.
    if (lastHeight === null || lastHeight < walletHeight) {
      this.#restartCount(walletHeight);
      this.#deadNode.drop();
      if (lastHeight !== null) {
        this.#parts.rotation.forget();
      }
    } else if (isDaemonConnected) {
      const isBusy = isActive || engine.isInLongRefresh || isUnscannableEmptyCache(engine);
      await this.#checkConnectedStall(isBusy || this.isRestoreAtStart);
    } else {
      await this.#checkDisconnectedStall(engine, isActive);
    }
  }

  async #checkConnectedStall(isExcused: boolean): Promise<void> {
    this.#disconnectedPolls = 0;
    this.#deadNode.drop();
    // One excused poll starts the count over, so the 60 must be unbroken. While a recovery runs,
    // the count goes on past 60 and takes effect at the next such poll after it.
    this.#connectedPolls = isExcused ? 0 : this.#connectedPolls + 1;
    if (this.#connectedPolls >= connectedStallPolls && !this.isRecovering) {
      // Set back before the wait, so that a poll arriving during the failover doesn't start a
      // second one.
      this.#connectedPolls = 0;
      await this.failOver();
    }
  }

  async #checkDisconnectedStall({ isInLongRefresh }: EngineStatus, isActive: boolean): Promise<void> {
    this.#connectedPolls = 0;
    // A quiet long refresh or an unbegun restore is no ordinary stall: it never leads to a rebind,
    // only to suspicion of the node.
    if ((isInLongRefresh || this.isRestoreAtStart) && !isActive) {
      this.#disconnectedPolls = 0;
      await this.suspectNode(
        `daemon disconnected through an entire long-refresh grace (${deadAfterPolls} polls)`,
      );
      return;
    }
    this.#deadNode.drop();
    this.#disconnectedPolls = isActive ? 0 : this.#disconnectedPolls + 1;
    if (this.#disconnectedPolls < disconnectedStallPolls || this.isRecovering) {
      return;
    }
    this.#disconnectedPolls = 0;
    // With no progress and no `onBound` in between, polls 8 and 16 rebind and poll 24 fails over.
    if (this.#rebinds < rebindsBeforeFailover) {
      this.#rebinds += 1;
      await this.#parts.recovery.rebind();
    } else {
      await this.failOver();
    }
  }

  #restartCount(height: number | null): void {
    this.#lastHeight = height;
    this.#connectedPolls = 0;
    this.#disconnectedPolls = 0;
    this.#rebinds = 0;
  }
}
