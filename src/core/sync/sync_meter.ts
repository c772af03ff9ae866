import { noProgress, type SyncProgress } from './sync_estimate';

const holdMs = 120_000;
const longestEtaMs = 48 * 3_600_000;

/** Measures one stretch of a sync, in which the wallet reports its progress in one way. Times are milliseconds. */
export abstract class SyncMeter {
  #held: { readonly progress: SyncProgress; readonly at: number } | null = null;

  /** What was last known, for a while after it can't be measured. */
  heldAt(now: number): SyncProgress {
    return this.#held && now - this.#held.at <= holdMs ? this.#held.progress : noProgress;
  }

  protected hold(progress: SyncProgress, now: number): SyncProgress {
    this.#held = { progress, at: now };
    return progress;
  }

  protected dropHeld(): void {
    this.#held = null;
  }
}

/** The milliseconds that the rest takes at a rate per second; null when that is no use to the user. */
export function etaOf(rest: number, rate: number): number | null {
  const eta = Math.round((rest / rate) * 1000);
  return rest > 0 && eta <= longestEtaMs ? eta : null;
}

/** How far `height` is on the way from `start` to `target`; null when there is no way to go. */
export function shareOf(height: number, start: number, target: number): number | null {
  return start < target ? Math.min(Math.max((height - start) / (target - start), 0), 1) : null;
}
