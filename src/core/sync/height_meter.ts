/*
 * Estimates speed, remaining time and share of a sync from heights that come one by one. `add`
 * tracks the height first; with a measured speed it hands a whole estimate to `hold`, without one
 * it takes what `heldAt` gives and renews just the share. Once the height has stood still for 30
 * seconds, `heldAt` gives no progress.
 */
import type { SyncingSyncStatus } from '../wallet/sync_status';
import { SpeedWindow } from './speed_window';
import { noProgress, type SyncProgress } from './sync_estimate';
import { etaOf, SyncMeter, shareOf } from './sync_meter';

const shortestMeasureMs = 10_000;
const staleAfterMs = 30_000;

/** For wallets that report each height as they reach it. */
export class HeightMeter extends SyncMeter {
  #speed = new SpeedWindow();
  #firstHeight: number | null = null;
  #last: { readonly height: number; readonly isBelowStart: boolean } | null = null;
  #advancedAt: number | null = null;

  override heldAt(now: number): SyncProgress {
    return this.#isStaleAt(now) ? noProgress : super.heldAt(now);
  }

  add({ current, target, from }: SyncingSyncStatus, now: number): SyncProgress {
    const isBelowStart = from !== null && current < from;
    this.#track(current, isBelowStart, now);
    this.#firstHeight ??= current;

    // A start outside 0 to `target` can't serve for the share, so the first height seen takes its
    // place.
    const start = from !== null && from >= 0 && from < target ? from : this.#firstHeight;
    const displayProgress = shareOf(current, start, target);
    const blocksPerSec = this.#isStaleAt(now) ? null : this.#speed.measure(shortestMeasureMs);
    if (blocksPerSec === null) {
      return { ...this.heldAt(now), displayProgress };
    }
    const eta = isBelowStart ? null : etaOf(target - current, blocksPerSec);
    return this.hold({ eta, blocksPerSec, displayProgress }, now);
  }

  #track(height: number, isBelowStart: boolean, now: number): void {
    const last = this.#last;
    // Has to be asked before `#advancedAt` moves on below, or the end of a standstill would go
    // unnoticed.
    const wasStale = this.#isStaleAt(now);
    const reachedStart = last?.isBelowStart === true && !isBelowStart;
    if (wasStale) {
      this.dropHeld();
    }
    if (reachedStart) {
      // Blocks before the start are skipped, which says nothing about the speed of the scan.
      this.#speed = new SpeedWindow();
    } else if (last && (height < last.height || (height > last.height && wasStale))) {
      this.#speed.restart();
    }
    // A lower height counts as movement too, and so does the first one, as `last` is still null
    // then.
    if (reachedStart || height !== last?.height) {
      this.#advancedAt = now;
    }
    this.#speed.add(height, now);
    this.#last = { height, isBelowStart };
  }

  #isStaleAt(now: number): boolean {
    return this.#advancedAt !== null && now - this.#advancedAt >= staleAfterMs;
  }
}
