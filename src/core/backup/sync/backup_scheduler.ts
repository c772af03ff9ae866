import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Cancel } from '#/toolkit/cancel';
import { startPeriodicTimer, startTimer } from '#/toolkit/timers';
import { isDiskFull } from '../../error/is_disk_full';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import type { CloudBackupService } from './cloud_backup_service';
import { SyncDeferred, SyncFailed, type SyncOutcome, SyncSuspended } from './sync_outcome';
import { isUserTrigger, type SyncTrigger } from './sync_trigger';

const debounceMs = 8_000;
const periodMs = 20 * 60_000;
const shortestGapMs = 20_000;
const shortestRetryMs = 1_000;
/** Until it looks whether the owner is back. */
const suspendedMs = 60_000;

/** Decides when the backup looks for news. By itself it does so only while the app is in front. */
export class BackupScheduler {
  readonly #service: Pick<CloudBackupService, 'noteLocalChange' | 'sync'>;
  readonly #clock: DeviceClock;
  #isForeground = false;
  /** By the clock that nobody can set back. */
  #lastRunAt: number | null = null;
  #running: Promise<SyncOutcome> | null = null;
  #cancelDebounce: Cancel = () => {};
  #cancelPeriod: Cancel = () => {};
  #cancelRetry: Cancel = () => {};

  constructor(service: Pick<CloudBackupService, 'noteLocalChange' | 'sync'>, clock: DeviceClock) {
    this.#service = service;
    this.#clock = clock;
  }

  onForeground(): void {
    this.#isForeground = true;
    this.#cancelPeriod();
    this.#cancelPeriod = startPeriodicTimer(periodMs, () => this.#runByItself('periodic'));
    this.#runByItself('foreground');
  }

  /** A sync that runs goes on to its end. */
  onBackground(): void {
    this.#isForeground = false;
    this.#cancelDebounce();
    this.#cancelPeriod();
    this.#cancelRetry();
  }

  /** Something changed that the backup should have. Many changes in a row lead to one sync. */
  onLocalChange(reason: string): void {
    this.#service.noteLocalChange(reason).catch((error: unknown) => {
      AppLogger.w(`CloudBackup: could not note local change (${errorType(error)})`);
    });
    this.#cancelDebounce();
    if (this.#isForeground) {
      this.#cancelDebounce = startTimer(debounceMs, () =>
        this.#runByItself('localChange', { ignoresGap: true }),
      );
    }
  }

  /** The user's "Back up now". */
  requestNow(): Promise<SyncOutcome> {
    return this.#run('manual');
  }

  #runByItself(trigger: SyncTrigger, { ignoresGap = false } = {}): void {
    const now = this.#clock.elapsed();
    const isTooEarly = this.#lastRunAt !== null && now - this.#lastRunAt < shortestGapMs;
    if (this.#isForeground && (ignoresGap || !isTooEarly)) {
      this.#lastRunAt = now;
      void this.#run(trigger);
    }
  }

  /** Never fails. */
  #run(trigger: SyncTrigger): Promise<SyncOutcome> {
    if (this.#running && !isUserTrigger(trigger)) {
      return this.#running;
    }
    const running = this.#sync(trigger).finally(() => {
      if (this.#running === running) {
        this.#running = null;
      }
    });
    this.#running = running;
    return running;
  }

  async #sync(trigger: SyncTrigger): Promise<SyncOutcome> {
    try {
      const outcome = await this.#service.sync(trigger);
      this.#planRetry(outcome);
      return outcome;
    } catch (error) {
      AppLogger.w(`CloudBackup: scheduler run failed (${errorType(error)})`);
      return new SyncFailed({
        // Not even the failure could be noted: most often there is no room for it.
        kind: isDiskFull(error) ? 'diskFull' : 'error',
        message: 'scheduler',
        willRetry: true,
        nextRetryAtMs: null,
        pauseReason: null,
      });
    }
  }

  #planRetry(outcome: SyncOutcome): void {
    if (!this.#isForeground) {
      return;
    }
    this.#cancelRetry();
    const isPutOff = outcome instanceof SyncDeferred || (outcome instanceof SyncFailed && outcome.willRetry);
    const isSuspended = outcome instanceof SyncSuspended;
    const retryAtMs = isSuspended ? this.#clock.now() + suspendedMs : isPutOff ? outcome.nextRetryAtMs : null;
    if (retryAtMs !== null) {
      const wait = Math.max(retryAtMs - this.#clock.now(), shortestRetryMs);
      this.#cancelRetry = startTimer(wait, () => this.#runByItself('retry', { ignoresGap: true }));
    }
  }
}
