/*
 * Picks a meter for each status by what it carries and adds the time since the sync began. The
 * meter and the start time are the state kept between samples; both are cleared once the wallet is
 * not connected or synced. A status with nothing to measure gets what the current meter still
 * holds.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import {
  NotConnectedSyncStatus,
  ScanningSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../wallet/sync_status';
import { BatchMeter } from './batch_meter';
import { HeightMeter } from './height_meter';
import { PercentMeter } from './percent_meter';
import { noProgress, type SyncEstimate, type SyncProgress } from './sync_estimate';
import type { SyncMeter } from './sync_meter';

/** Tells from the statuses of one wallet how long its sync still takes. */
export class SyncEtaEstimator {
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  #startedAt: number | null = null;
  #meter: SyncMeter | null = null;

  constructor(clock: Pick<DeviceClock, 'elapsed'>) {
    this.#clock = clock;
  }

  addSample(status: SyncStatus): SyncEstimate {
    if (status instanceof NotConnectedSyncStatus || status instanceof SyncedSyncStatus) {
      this.reset();
      return { ...noProgress, elapsed: null };
    }
    const now = this.#clock.elapsed();
    // The first sample after a reset starts the sync, so its elapsed time is 0.
    this.#startedAt ??= now;
    return { ...this.#measure(status, now), elapsed: now - this.#startedAt };
  }

  reset(): void {
    this.#startedAt = null;
    this.#meter = null;
  }

  #measure(status: SyncStatus, now: number): SyncProgress {
    const isSyncing = status instanceof SyncingSyncStatus;
    const isScanning = status instanceof ScanningSyncStatus;
    // The detail is asked for first, since a scanning status may carry a fraction as well and
    // would otherwise reach the `PercentMeter`.
    if ((isSyncing || isScanning) && status.detail) {
      return this.#use(BatchMeter).add(status, status.detail, now);
    }
    if (isScanning && status.fraction > 0) {
      return this.#use(PercentMeter).add(status, now);
    }
    if (isSyncing && status.current > 0 && status.target > 0) {
      return this.#use(HeightMeter).add(status, now);
    }
    // The meter isn't replaced here, so its samples are still there when the wallet reports
    // numbers again.
    return this.#meter?.heldAt(now) ?? noProgress;
  }

  /** A meter stays in use as long as the wallet reports in its way. */
  #use<Meter extends SyncMeter>(kind: new () => Meter): Meter {
    // A change of kind loses the samples and the held estimate of the meter before.
    const meter = this.#meter instanceof kind ? this.#meter : new kind();
    this.#meter = meter;
    return meter;
  }
}
