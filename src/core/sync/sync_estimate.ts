/** What can be said of a running sync. What isn't known is null. */
export interface SyncProgress {
  /** Milliseconds left. */
  readonly eta: number | null;
  readonly blocksPerSec: number | null;
  /** The fraction to show, from 0 to 1. */
  readonly displayProgress: number | null;
}

export interface SyncEstimate extends SyncProgress {
  /** Milliseconds since the sync began. */
  readonly elapsed: number | null;
}

export const noProgress: SyncProgress = { eta: null, blocksPerSec: null, displayProgress: null };
