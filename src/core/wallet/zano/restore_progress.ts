import { ScanningSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';

const mostShown = 0.99;

/** Shows the first scan after a restore as a share that never goes back and never looks complete. */
export class RestoreProgress {
  #shown: ScanningSyncStatus | null = null;

  /** The scan starts over. */
  forget(): void {
    this.#shown = null;
  }

  /** `progress` is the engine's, in percent. */
  show(status: SyncStatus, progress: number): SyncStatus {
    if (!(status instanceof SyncingSyncStatus || status instanceof ScanningSyncStatus)) {
      return status;
    }
    const measured = measure(status);
    const known = measured !== null && measured > 0 ? measured : progress / 100;
    const fraction = Math.min(Math.max(known, 0), mostShown);
    if (!this.#shown || fraction >= this.#shown.fraction) {
      this.#shown = new ScanningSyncStatus(fraction, measured === null && fraction > 0);
    }
    return this.#shown;
  }
}

/** Null when the start of the scan isn't known. */
function measure(status: SyncStatus): number | null {
  if (!(status instanceof SyncingSyncStatus) || status.from === null || status.target - status.from < 1) {
    return null;
  }
  return (status.current - status.from) / (status.target - status.from);
}
