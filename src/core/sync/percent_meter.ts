/*
 * Turns the growing fraction of a scan into a remaining time. Each sample is tracked first; then a
 * stalled scan gives no time, a speed that can't be measured falls back on the held estimate, and
 * a measured one gives a new estimate to hold.
 */
import type { ScanningSyncStatus } from '../wallet/sync_status';
import { SpeedWindow } from './speed_window';
import type { SyncProgress } from './sync_estimate';
import { etaOf, SyncMeter } from './sync_meter';

const shortestMeasureMs = 60_000;
const fewestAdvances = 2;
const stalledAfterMs = 180_000;

/** For wallets that tell no heights, only a fraction that moves in steps. */
export class PercentMeter extends SyncMeter {
  readonly #speed = new SpeedWindow();
  #last: number | null = null;
  #advances = 0;
  #advancedAt: number | null = null;

  add({ fraction, progress }: ScanningSyncStatus, now: number): SyncProgress {
    this.#track(fraction, now);
    const estimate = { eta: null, blocksPerSec: null, displayProgress: progress };
    if (this.#advancedAt !== null && now - this.#advancedAt >= stalledAfterMs) {
      return estimate;
    }
    const speed = this.#advances < fewestAdvances ? null : this.#speed.measure(shortestMeasureMs);
    if (speed === null) {
      return { ...estimate, eta: this.heldAt(now).eta };
    }
    // With 0.2 gained in 80 s the speed is 0.0025 a second, so at 0.3 the rest takes 280 s.
    return this.hold({ ...estimate, eta: etaOf(1 - fraction, speed) }, now);
  }

  #track(fraction: number, now: number): void {
    // Samples from before a fall would spoil the rise. The smoothed speed and the held estimate
    // outlive it.
    if (this.#last !== null && fraction < this.#last) {
      this.#speed.restart();
      this.#advances = 0;
      this.#advancedAt = null;
    }
    if (this.#last !== null && fraction > this.#last) {
      this.#advances += 1;
      this.#advancedAt = now;
    }
    this.#speed.add(fraction, now);
    this.#last = fraction;
  }
}
