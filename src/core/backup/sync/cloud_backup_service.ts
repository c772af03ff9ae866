import { BroadcastStream, type Stream } from '#/toolkit/stream';
import { Turns } from '#/toolkit/turns';
import type { SeedRecord } from '../format/seeds/seed_record';
import type { RestorePlan } from '../restore/restore_plan';
import { RestorePlanner } from '../restore/restore_planner';
import type { WalletRecreation } from '../restore/wallet_recreation';
import { refuseUnavailable, refuseWithoutRealProfile } from './account_errors';
import {
  EnableOutcome,
  ReadmitOutcome,
  RemovalOutcome,
  type RestoreAdoption,
  type RestoreToDeviceOutcome,
  type VerifyOutcome,
} from './account_outcomes';
import { adoptRestore } from './adopt_restore';
import { BackupPublisher } from './backup_publisher';
import { CloudBackupActivity, type CloudBackupActivityKind } from './cloud_backup_activity';
import type { CloudBackupParts, CloudBackupTools } from './cloud_backup_parts';
import type { CloudBackupStatus } from './cloud_backup_status';
import { DoomedObjects } from './doomed_objects';
import type { DownloadProgress } from './download_generations';
import { enableBackup } from './enable_backup';
import { eraseBackup } from './erase_backup';
import { leaveBackup } from './leave_backup';
import { readCloudBackupStatus } from './read_cloud_backup_status';
import { readmitWallet } from './readmit_wallet';
import { RemoteCatalog } from './remote_catalog';
import { removeWalletFromBackup } from './remove_wallet_from_backup';
import { restoreToDevice } from './restore_to_device';
import { runSync } from './run_sync';
import { SyncDisabled, type SyncOutcome, SyncSuspended } from './sync_outcome';
import { SyncReasons } from './sync_reasons';
import type { SyncTrigger } from './sync_trigger';
import { TipResolver } from './tip_resolver';
import { verifyBackup } from './verify_backup';
import { writerBuild } from './writer_build';

interface PlanOptions {
  /** Whether the user may be asked to sign in. Default: false. */
  readonly interactive?: boolean;
  readonly onProgress?: DownloadProgress;
}

/**
 * The cloud backup of this device: its syncs, and what the user asks of it, one job after the other. Its jobs fail with a
 * `CloudStoreException` when the account is out of reach.
 */
export class CloudBackupService {
  readonly #tools: CloudBackupTools;
  readonly #jobs = new Turns();
  #jobsLeft = 0;
  readonly #outcomes = new BroadcastStream<SyncOutcome>();
  readonly #activityChanges = new BroadcastStream<CloudBackupActivity | null>();
  #activity: CloudBackupActivity | null = null;

  constructor(parts: CloudBackupParts) {
    const { index, keysets, states, store } = parts;
    const doomed = new DoomedObjects(store, states);
    this.#tools = {
      ...parts,
      doomed,
      catalog: new RemoteCatalog({ store, keysets, index, doomed }),
      tips: new TipResolver({ store, index, writerBuild }),
      publisher: new BackupPublisher(parts),
      reasons: new SyncReasons(),
      onCaptureProgress: (done, total) => {
        if (this.#activity) {
          this.#setActivity(this.#activity.withProgress(done, total));
        }
      },
    };
  }

  /** How each sync ended, but for those that did not even begin because the backup is off or a decoy is loaded. */
  get outcomes(): Stream<SyncOutcome> {
    return this.#outcomes;
  }

  /** Null when it comes to rest. */
  get activityChanges(): Stream<CloudBackupActivity | null> {
    return this.#activityChanges;
  }

  get activity(): CloudBackupActivity | null {
    return this.#activity;
  }

  /** Resolves when there is no job left. */
  async idle(): Promise<void> {
    while (this.#jobsLeft > 0) {
      await this.#jobs.settled();
    }
  }

  status(): Promise<CloudBackupStatus> {
    return readCloudBackupStatus(this.#tools);
  }

  /** Something changed that the backup should have. It waits for no job. */
  async noteLocalChange(reason: string): Promise<void> {
    const { decoyLoaded, reasons, states } = this.#tools;
    if (decoyLoaded()) {
      return;
    }
    // At once: a sync that runs now may have read the stores before.
    reasons.note(reason);
    if ((await states.read()).enabled) {
      await states.update((state) => (state.enabled ? state.dirtyFor(reason) : state));
    }
  }

  sync(trigger: SyncTrigger): Promise<SyncOutcome> {
    return this.#job('syncing', (tools) => this.#sync(tools, trigger));
  }

  /** Throws when the account can't be reached: the backup stays off then. Later failures are in the outcome. */
  enable(onCaptureProgress: CloudBackupTools['onCaptureProgress'] = () => {}): Promise<EnableOutcome> {
    return this.#job('enabling', async (tools) => {
      const outcome = await enableBackup({
        ...tools,
        onCaptureProgress: (done, total) => {
          tools.onCaptureProgress(done, total);
          onCaptureProgress(done, total);
        },
      });
      return new EnableOutcome({ outcome: this.#emit(outcome) });
    });
  }

  /** The account keeps what it has. */
  disable(): Promise<void> {
    return this.#job(null, async (tools) => {
      if (!tools.decoyLoaded()) {
        await leaveBackup(tools, async () => tools.decoys?.clearLocal());
      }
    });
  }

  verify(): Promise<VerifyOutcome> {
    return this.#job('verifying', (tools) => verifyBackup(tools, () => this.#sync(tools, 'manual')));
  }

  /** Deletes everything from the account, and switches the backup off. Gives how many objects that were. */
  eraseRemote(): Promise<number> {
    return this.#job('erasing', eraseBackup);
  }

  /** Throws a `BackupReadOnlyException` when a later version of the app wrote the newest backup. */
  removeSeedPermanently(fingerprint: string): Promise<RemovalOutcome> {
    return this.#job('removing', async (tools) => {
      await removeWalletFromBackup(tools, fingerprint);
      return new RemovalOutcome();
    });
  }

  addBackToBackup(walletId: string): Promise<ReadmitOutcome> {
    return this.#job('readmitting', async (tools) => {
      const outcome = this.#emit(await readmitWallet(tools, walletId));
      return new ReadmitOutcome({ outcome });
    });
  }

  /** What a restore would bring. The backup may be off. */
  planRestore({ interactive = false, onProgress }: PlanOptions = {}): Promise<RestorePlan> {
    return this.#job(null, async (tools) => {
      const { decoyLoaded, store } = tools;
      refuseWithoutRealProfile(decoyLoaded);
      refuseUnavailable(await (interactive ? store.authorize() : store.accountStatus()));
      return new RestorePlanner(tools).plan(onProgress);
    });
  }

  /** Makes one wallet of the backup. `recreate` must not call this service: its jobs wait for this one. */
  restoreToThisDevice(
    fingerprint: string,
    recreate: (record: SeedRecord) => Promise<WalletRecreation>,
  ): Promise<RestoreToDeviceOutcome> {
    return this.#job('restoring', async (tools) => {
      const result = await restoreToDevice(tools, fingerprint, recreate);
      if (result.outcome) {
        this.#emit(result.outcome);
      }
      return result;
    });
  }

  /** For after a restore: this device goes on from the backup that it was made of. */
  adoptRestore(
    plan: RestorePlan,
    walletIdByFingerprint: ReadonlyMap<string, string>,
  ): Promise<RestoreAdoption> {
    return this.#job(null, (tools) =>
      adoptRestore(tools, {
        plan,
        walletIds: walletIdByFingerprint,
        sync: () => this.#sync(tools, 'manual'),
      }),
    );
  }

  async #sync(tools: CloudBackupTools, trigger: SyncTrigger): Promise<SyncOutcome> {
    return this.#emit(await runSync(tools, trigger));
  }

  #job<T>(kind: CloudBackupActivityKind | null, work: (tools: CloudBackupTools) => Promise<T>): Promise<T> {
    this.#jobsLeft += 1;
    return this.#jobs.take(async () => {
      if (kind) {
        this.#setActivity(CloudBackupActivity.of(kind));
      }
      try {
        return await work(this.#tools);
      } finally {
        this.#jobsLeft -= 1;
        if (kind) {
          this.#setActivity(null);
        }
      }
    });
  }

  #setActivity(activity: CloudBackupActivity | null): void {
    this.#activity = activity;
    this.#activityChanges.emit(activity);
  }

  #emit(outcome: SyncOutcome): SyncOutcome {
    if (!(outcome instanceof SyncDisabled || outcome instanceof SyncSuspended)) {
      this.#outcomes.emit(outcome);
    }
    return outcome;
  }
}
