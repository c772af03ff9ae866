import type { FileSystem } from '#/platform/files/file_system';
import { FormatException } from '#/toolkit/format_exception';
import { Turns } from '#/toolkit/turns';
import { LocalStateFile } from '../folder/local_state_file';
import { CloudBackupSyncState } from './cloud_backup_sync_state';

/** Keeps the sync state of this device. One change after the other; reads don't wait for them. */
export class SyncStateStore {
  readonly #file: LocalStateFile;
  readonly #newPseudonym: () => string;
  readonly #turns = new Turns();
  #state: CloudBackupSyncState | null = null;

  /** `folder` is the backup's. */
  constructor(files: FileSystem, folder: string, newPseudonym: () => string) {
    this.#file = new LocalStateFile(files, `${folder}/state/sync_state.json`, 'tw-backup-sync-state');
    this.#newPseudonym = newPseudonym;
  }

  async read(): Promise<CloudBackupSyncState> {
    return this.#state ?? this.#turns.take(() => this.#load());
  }

  /** Gives the new state. `change` is called when all earlier changes are done, so it never undoes one of them. */
  update(change: (state: CloudBackupSyncState) => CloudBackupSyncState): Promise<CloudBackupSyncState> {
    return this.#turns.take(async () => {
      const next = change(await this.#load());
      await this.#file.write({ state: next.toJson() });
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
      stateIn((await this.#file.read()).state) ??
      new CloudBackupSyncState({ devicePseudonym: this.#newPseudonym() });
    return this.#state;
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
