/*
 * Estimates speed, remaining time and share of a sync from one height report after another. Each
 * `add` first drops measurements that no longer hold, then measures, then hands the estimate to
 * `hold`. The speed is an average since a base mark, so reports must come in the order of time,
 * with `now` in milliseconds.
 */
import { ScanningSyncStatus, type SyncDetail, type SyncStatus } from '../wallet/sync_status';
import type { SyncProgress } from './sync_estimate';
import { etaOf, SyncMeter, shareOf } from './sync_meter';

const longestGapMs = 30_000;
const stalledAfterMs = 300_000;

interface Mark {
  readonly height: number;
  readonly at: number;
}

/** For engines that take in many blocks at once: the height stands still for minutes, so the whole way counts. */
export class BatchMeter extends SyncMeter {
  /** The speed is measured from here. */
  #base: Mark | null = null;
  #blocksPerSec: number | null = null;
  #sampledAt: number | null = null;
  #advancedAt: number | null = null;
  #lastHeight: number | null = null;
  #lowestHeight: number | null = null;

  add(status: SyncStatus, detail: SyncDetail, now: number): SyncProgress {
    const { walletHeight, daemonHeight, stage } = detail;
    const scanStart = scanStartOf(detail);
    this.#restartWhereNeeded(walletHeight, now);
    this.#measure(walletHeight, scanStart, now);
    if (walletHeight > 0) {
      // Stands in for the scan's start where none is usable. A height of 0 would pin it to 0, so
      // it is left out.
      this.#lowestHeight = Math.min(walletHeight, this.#lowestHeight ?? walletHeight);
    }

    const blocksPerSec = this.#blocksPerSec;
    const isScanned = stage === 'updatingBalance';
    const eta = isScanned || blocksPerSec === null ? null : etaOf(daemonHeight - walletHeight, blocksPerSec);
    const start = scanStart ?? this.#lowestHeight;
    const heightShare =
      start === null || walletHeight < 1 ? null : shareOf(walletHeight, start, daemonHeight);
    // `||` rather than `??`: a progress of 0 is shown as unknown too.
    const displayProgress = status instanceof ScanningSyncStatus ? status.progress || null : heightShare;
    return this.hold({ eta, blocksPerSec, displayProgress }, now);
  }

  #restartWhereNeeded(height: number, now: number): void {
    if (this.#sampledAt !== null && now - this.#sampledAt > longestGapMs) {
      // The pause must not count as slow scanning, so the average begins anew; the last speed
      // stays until there is another.
      this.#base = height > 0 ? { height, at: now } : null;
      this.#advancedAt = now;
    }
    if (this.#base && height < this.#base.height) {
      // Below the base the difference would be negative, so neither base nor speed can be kept.
      this.#base = null;
      this.#blocksPerSec = null;
      this.#advancedAt = now;
    }
    this.#sampledAt = now;
  }

  #measure(height: number, scanStart: number | null, now: number): void {
    const hasAdvanced = this.#lastHeight !== null && this.#lastHeight < height;
    this.#lastHeight = height;
    if (hasAdvanced) {
      this.#advancedAt = now;
    }
    if (hasAdvanced || scanStart !== null) {
      // Not from the scan's start: nobody can tell here how long it took to get so far.
      this.#base ??= { height, at: now };
    }
    const base = this.#base;
    if (base && hasAdvanced && base.height < height && base.at < now) {
      // From height 1000 to 1600 in 120,000 ms: 600 / 120,000 * 1000 = 5 blocks a second.
      this.#blocksPerSec = ((height - base.height) / (now - base.at)) * 1000;
    }
    if (this.#advancedAt !== null && now - this.#advancedAt >= stalledAfterMs) {
      // The base stays, so the next advance gives a speed again, with the standstill averaged in.
      this.#blocksPerSec = null;
    }
  }
}

function scanStartOf({ scanStartHeight, walletHeight, daemonHeight }: SyncDetail): number | null {
  const counts =
    scanStartHeight !== null &&
    scanStartHeight >= 1 &&
    scanStartHeight <= walletHeight &&
    scanStartHeight < daemonHeight;
  return counts ? scanStartHeight : null;
}
