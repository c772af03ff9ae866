/*
 * Offers one opened backup file to the restore flow, with the service doing the work. plan() has
 * to be awaited before existingWalletFor(), because it fills the map that the lookup uses; until
 * then each lookup gives null.
 */
import type { SeedRecord } from '../format/seeds/seed_record';
import type { RestorePlan } from '../restore/restore_plan';
import type { CloudRestoreReport, RestoreRun, RestoreSource } from '../restore/restore_source';
import type { FileBackupContents } from './file_backup_results';
import type { FileBackupService } from './file_backup_service';

/** An opened backup file. */
export class FileRestoreSource implements RestoreSource {
  readonly #service: Pick<FileBackupService, 'alreadyHere' | 'restore'>;
  readonly #contents: FileBackupContents;
  #existing: ReadonlyMap<string, string> = new Map();

  constructor(service: Pick<FileBackupService, 'alreadyHere' | 'restore'>, contents: FileBackupContents) {
    this.#service = service;
    this.#contents = contents;
  }

  async plan(): Promise<RestorePlan> {
    this.#existing = await this.#service.alreadyHere(this.#contents);
    return this.#contents.plan;
  }

  run(restore: RestoreRun): Promise<CloudRestoreReport> {
    return this.#service.restore(this.#contents, restore);
  }

  /**
   * The service keeps the journal of a file restore in memory only, so there is never an
   * interrupted run to take up again.
   */
  async pendingResume(): Promise<null> {
    return null;
  }

  existingWalletFor({ fingerprint }: SeedRecord): string | null {
    return this.#existing.get(fingerprint) ?? null;
  }
}
