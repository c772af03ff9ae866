/*
 * Stands in for the backup engine in tests, without storage or network. Tests set the public
 * fields to decide how jobs begin and end, then read calls, activity and the two streams. Apart
 * from status, the methods run through one private job runner, which records the call, announces
 * the activity, waits, and then applies the effect.
 */
import { EnableOutcome, RemovalOutcome, VerifyOutcome } from '#/core/backup/sync/account_outcomes';
import type { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import { CloudBackupActivity, type CloudBackupActivityKind } from '#/core/backup/sync/cloud_backup_activity';
import { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { type SyncOutcome, SyncPublished } from '#/core/backup/sync/sync_outcome';
import { BroadcastStream } from '#/toolkit/stream';
import { sampleStatus } from './sample_backup';

/** A backup that does what a test says, and goes through its jobs as the real one does. */
export class FakeBackupEngine {
  readonly outcomes = new BroadcastStream<SyncOutcome>();
  readonly activityChanges = new BroadcastStream<CloudBackupActivity | null>();
  activity: CloudBackupActivity | null = null;

  isOn = false;
  /**
   * Used only while the backup is on; when it is off, status gives the fixed disabled one.
   */
  statusChanges: Partial<CloudBackupStatus> = {};
  wallets: readonly BackedUpWallet[] = [];
  /** How the next syncs end. */
  outcome: SyncOutcome = new SyncPublished();
  /** What the next job begins with: a wait, or a failure. */
  before: () => Promise<void> = async () => {};
  /** All jobs, in order. */
  readonly calls: string[] = [];

  async status(): Promise<CloudBackupStatus> {
    return this.isOn ? sampleStatus(this.statusChanges) : CloudBackupStatus.disabled;
  }

  enable(onProgress: (done: number, total: number) => void = () => {}): Promise<EnableOutcome> {
    return this.#job('enabling', 'enable', () => {
      // The backup turns on whatever outcome is set, so a test can have an enabled backup whose
      // first sync failed. Progress is reported once, as 1 of 1.
      this.isOn = true;
      onProgress(1, 1);
      return new EnableOutcome({ outcome: this.outcome });
    });
  }

  disable(): Promise<void> {
    return this.#job(null, 'disable', () => {
      this.isOn = false;
    });
  }

  verify(): Promise<VerifyOutcome> {
    return this.#job('verifying', 'verify', () =>
      VerifyOutcome.failed('').copyWith({ ok: true, wallets: this.wallets }),
    );
  }

  eraseRemote(): Promise<number> {
    return this.#job('erasing', 'erase', () => {
      this.isOn = false;
      return 3;
    });
  }

  removeSeedPermanently(fingerprint: string): Promise<RemovalOutcome> {
    return this.#job('removing', `remove ${fingerprint}`, () => new RemovalOutcome());
  }

  addBackToBackup(walletId: string): Promise<EnableOutcome> {
    return this.#job('readmitting', `add ${walletId}`, () => new EnableOutcome({ outcome: this.outcome }));
  }

  requestNow(): Promise<SyncOutcome> {
    // Goes through sync, so it is recorded as "sync" in calls.
    return this.sync();
  }

  /** Also for one that others begin. */
  sync(): Promise<SyncOutcome> {
    return this.#job('syncing', 'sync', () => {
      // Emitted while the activity is still syncing, so listeners hear the outcome before the
      // activity goes back to null.
      this.outcomes.emit(this.outcome);
      return this.outcome;
    });
  }

  /**
   * Everything up to the wait runs at once when a job is called, so a test can check calls and
   * activity without awaiting. If the wait rejects, the end is skipped and isOn keeps its value,
   * but the activity is still cleared.
   */
  async #job<T>(kind: CloudBackupActivityKind | null, call: string, end: () => T): Promise<T> {
    this.calls.push(call);
    const { before } = this;
    // Reset before the wait, not after it, so that the wait or failure holds for one job and a job
    // started meanwhile doesn't inherit it.
    this.before = async () => {};
    // A null kind, as for disabling, passes through as null: listeners get an event but see no
    // activity.
    this.#setActivity(kind && CloudBackupActivity.of(kind));
    try {
      await before();
      return end();
    } finally {
      this.#setActivity(null);
    }
  }

  #setActivity(activity: CloudBackupActivity | null): void {
    this.activity = activity;
    this.activityChanges.emit(activity);
  }
}
