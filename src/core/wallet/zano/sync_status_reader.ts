/*
 * Passes each engine report through a chain of judges that remember earlier polls, and gives two
 * results: `measured` for looking after stalls and `shown` for people. `read` is to be called once
 * per poll, since each call moves the counters on. The `on…` methods clear just the memories that
 * their event makes outdated. The reader, the confirmation and the stuck-scan judge share one
 * `RestoreScan`, which the latter two can end.
 */
import type { SyncStatus } from '../sync_status';
import { DaemonLoss } from './daemon_loss';
import { EngineActivity } from './engine_activity';
import type { EngineStatus } from './engine_status';
import { parseSyncStatus } from './parse_sync_status';
import { RestoreProgress } from './restore_progress';
import type { RestoreScan } from './restore_scan';
import { ScanAnchor } from './scan_anchor';
import { type ScanRemedies, StuckScan } from './stuck_scan';
import { SyncStages } from './sync_stages';
import { SyncedConfirmation } from './synced_confirmation';

interface StatusReading {
  /** For people. */
  readonly shown: SyncStatus;
  /** For whoever looks after stalls. */
  readonly measured: SyncStatus;
}

/** Makes of the engine's reports, poll by poll, what the wallet tells about its sync. */
export class SyncStatusReader {
  readonly #restoreScan: RestoreScan;
  readonly #activity = new EngineActivity();
  readonly #confirmation: SyncedConfirmation;
  readonly #daemonLoss = new DaemonLoss();
  readonly #stuckScan: StuckScan;
  readonly #anchor = new ScanAnchor();
  readonly #restoreProgress = new RestoreProgress();
  readonly #stages = new SyncStages();

  constructor(restoreScan: RestoreScan, remedies: ScanRemedies) {
    this.#restoreScan = restoreScan;
    this.#confirmation = new SyncedConfirmation(restoreScan);
    this.#stuckScan = new StuckScan(restoreScan, remedies);
  }

  get isEngineActive(): boolean {
    return this.#activity.isRecent;
  }

  read(engine: EngineStatus): StatusReading {
    // Noted first, so that `isRecent` already takes this poll's speed into account.
    this.#activity.note(engine.syncSpeed);
    const isActive = this.#activity.isRecent;
    const parsed = parseSyncStatus(engine, this.#restoreScan.isPending);
    // The order matters: `StuckScan` judges last and can replace what the confirmation and the
    // daemon check made of the status.
    const confirmed = this.#daemonLoss.judge(this.#confirmation.confirm(parsed, engine), engine);
    const judged = this.#stuckScan.judge(confirmed, engine, isActive);
    const measured = this.#anchor.addTo(judged, engine.progress);
    // Asked again rather than kept from above, because `confirm` and `judge` may have ended the
    // restore scan in this poll.
    const shown = this.#restoreScan.isPending
      ? this.#restoreProgress.show(measured, engine.progress)
      : measured;
    const context = {
      isActive,
      isConfirming: this.#confirmation.isConfirming,
      scanStart: this.#anchor.height,
    };
    return { measured, shown: this.#stages.addTo(shown, engine, context) };
  }

  /** The sync is started. */
  onStart(): void {
    this.#stuckScan.forget();
    this.#confirmation.forgetCatchUp();
  }

  /** The history is read anew. */
  onRescan(): void {
    this.#anchor.forget();
  }

  onBound(): void {
    this.#stages.forgetLoading();
    // From here a synced status must again be repeated for 3 polls before it is believed.
    this.#confirmation.forget();
  }

  /** The engine's refresh loop starts. */
  onRun(): void {
    this.#stages.forgetLoading();
  }

  /** It starts again to get a scan going. */
  onRecovery(): void {
    this.#stages.forgetLoading();
    if (this.#restoreScan.isPending) {
      this.#anchor.forget();
      this.#restoreProgress.forget();
    }
  }

  /** The wallet has synced, or failed to. */
  onEnd(): void {
    // The next sync takes its lowest height afresh.
    this.#stages.forgetRun();
  }
}
