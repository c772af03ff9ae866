import type { FileSystem } from '#/platform/files/file_system';
import { FormatException } from '#/toolkit/format_exception';
import { Turns } from '#/toolkit/turns';
import { LocalStateFile } from '../folder/local_state_file';
import { CloudBackupSyncState } from './cloud_backup_sync_state';

/**
 * Keeps the sync state of this device. One change after the other; reads don't wait for them. It lies on the disk twice: without
 * it the backup would be off, and nobody would know.
 */
export class SyncStateStore {
  readonly #copies: readonly LocalStateFile[];
  readonly #newPseudonym: () => string;
  readonly #turns = new Turns();
  #state: CloudBackupSyncState | null = null;

  /** `folder` is the backup's. */
  constructor(files: FileSystem, folder: string, newPseudonym: () => string) {
    const path = `${folder}/state/sync_state.json`;
    this.#copies = [path, `${path}.copy`].map(
      (path) => new LocalStateFile(files, path, 'tw-backup-sync-state'),
    );
    this.#newPseudonym = newPseudonym;
  }

  async read(): Promise<CloudBackupSyncState> {
    return this.#state ?? this.#turns.take(() => this.#load());
  }

  /** Gives the new state. `change` is called when all earlier changes are done, so it never undoes one of them. */
  update(change: (state: CloudBackupSyncState) => CloudBackupSyncState): Promise<CloudBackupSyncState> {
    return this.#turns.take(async () => {
      const next = change(await this.#load());
      // The one that is read comes last: a disk that takes the first and no more has changed nothing.
      for (const file of this.#copies.toReversed()) {
        await file.write({ state: next.toJson() });
      }
      this.#state = next;
      return next;
    });
  }

  /** The backup is off. Kept is what must still leave the account, which one it was, and how far its history had come. */
  async reset(): Promise<void> {
    await this.update(
      ({ accountKey, devicePseudonym, doomed, doomedNext, lastVerifiedLamport }) =>
        new CloudBackupSyncState({ accountKey, devicePseudonym, doomed, doomedNext, lastVerifiedLamport }),
    );
  }

  async #load(): Promise<CloudBackupSyncState> {
    this.#state ??=
      (await this.#read()) ?? new CloudBackupSyncState({ devicePseudonym: this.#newPseudonym() });
    return this.#state;
  }

  async #read(): Promise<CloudBackupSyncState | null> {
    for (const file of this.#copies) {
      const state = stateIn((await file.read()).state);
      if (state) {
        return state;
      }
    }
    return null;
  }
}

function stateIn(json: unknown): CloudBackupSyncState | null {
  try {
    return CloudBackupSyncState.fromJson(json);
  } catch (error) {
    if (error instanceof FormatException) {
      return null;
    }
    throw error;
  }
}
