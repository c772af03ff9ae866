/*
 * Holds back the news that a wallet is synced until the engine has repeated it for enough polls,
 * and shows a scan meanwhile. `confirm` keeps two counts, one for a synced status and one for a
 * long refresh that has caught up, and a poll that doesn't fit sets the count back to 0.
 */
import { ScanningSyncStatus, SyncedSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';
import { type EngineStatus, isCaughtUpInLongRefresh } from './engine_status';
import type { RestoreScan } from './restore_scan';

const pollsToBelieve = 3;
/**
 * The first 11 such polls show a scan, the 12th shows synced.
 */
const graceAfterCatchUp = 12;
const graceAfterRestore = 600;

/** What the engine tells of a scan that it doesn't give heights for. */
export function scanningAt(progress: number): ScanningSyncStatus {
  // Percent becomes a fraction held between 0 and 1: 42 gives 0.42, 130 gives 1.
  return new ScanningSyncStatus(Math.min(Math.max(progress, 0), 100) / 100, false);
}

/** Doesn't take the engine's word that the wallet is synced before it has said so for a while. */
export class SyncedConfirmation {
  readonly #restoreScan: RestoreScan;
  #syncedPolls = 0;
  #caughtUpPolls = 0;

  constructor(restoreScan: RestoreScan) {
    this.#restoreScan = restoreScan;
  }

  get isConfirming(): boolean {
    // True after the first and second synced poll, false from the third on.
    return this.#syncedPolls > 0 && this.#syncedPolls < pollsToBelieve;
  }

  forget(): void {
    this.#syncedPolls = 0;
  }

  forgetCatchUp(): void {
    this.#caughtUpPolls = 0;
  }

  confirm(status: SyncStatus, engine: EngineStatus): SyncStatus {
    const isSynced = status instanceof SyncedSyncStatus;
    this.#syncedPolls = isSynced ? this.#syncedPolls + 1 : 0;
    const isCaughtUp = status instanceof SyncingSyncStatus && isCaughtUpInLongRefresh(engine);
    this.#caughtUpPolls = isCaughtUp ? this.#caughtUpPolls + 1 : 0;
    if (isCaughtUp) {
      const grace = this.#restoreScan.isPending ? graceAfterRestore : graceAfterCatchUp;
      return this.#caughtUpPolls < grace ? scanningAt(engine.progress) : SyncedSyncStatus.instance;
    }
    if (!isSynced) {
      return status;
    }
    if (this.#syncedPolls < pollsToBelieve) {
      return scanningAt(engine.progress);
    }
    this.#restoreScan.end('scan completed');
    return status;
  }
}
