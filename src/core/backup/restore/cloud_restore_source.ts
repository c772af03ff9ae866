/*
 * Joins a planning service and a runner into one source for restoring from the cloud. `plan` asks
 * the service what there is, then the runner which of the offered seeds have a wallet here, and
 * keeps that answer for `existingWalletFor`. Running and resuming go straight to the runner.
 */
import type { SeedRecord } from '../format/seeds/seed_record';
import type { CloudBackupService } from '../sync/cloud_backup_service';
import type { DownloadProgress } from '../sync/download_generations';
import type { CloudRestoreRunner } from './cloud_restore_runner';
import type { RestoreJournal } from './restore_journal';
import type { RestorePlan } from './restore_plan';
import type { CloudRestoreReport, RestoreRun, RestoreSource } from './restore_source';

/** The backup in the user's cloud. */
export class CloudRestoreSource implements RestoreSource {
  readonly #service: Pick<CloudBackupService, 'planRestore'>;
  readonly #runner: Pick<CloudRestoreRunner, 'existingWallets' | 'pendingResume' | 'run'>;
  /**
   * Fingerprint to wallet id, replaced as a whole by `plan`. Empty until then, so
   * `existingWalletFor` gives null for every seed.
   */
  #existing: ReadonlyMap<string, string> = new Map();

  constructor(
    service: Pick<CloudBackupService, 'planRestore'>,
    runner: Pick<CloudRestoreRunner, 'existingWallets' | 'pendingResume' | 'run'>,
  ) {
    this.#service = service;
    this.#runner = runner;
  }

  async plan(onProgress?: DownloadProgress): Promise<RestorePlan> {
    const plan = await this.#service.planRestore({ interactive: true, onProgress });
    // Only offered seeds are asked about, so null for an archived one that was held back doesn't
    // prove its wallet is absent.
    this.#existing = await this.#runner.existingWallets(plan.offeredSeeds);
    return plan;
  }

  run(restore: RestoreRun): Promise<CloudRestoreReport> {
    return this.#runner.run(restore);
  }

  pendingResume(): Promise<RestoreJournal | null> {
    return this.#runner.pendingResume();
  }

  existingWalletFor({ fingerprint }: SeedRecord): string | null {
    return this.#existing.get(fingerprint) ?? null;
  }
}
