import type { FileSystem } from '#/platform/files/file_system';
import { FormatException } from '#/toolkit/format_exception';
import { token } from '#/toolkit/locator';
import { LocalStateFile } from '../folder/local_state_file';
import { RestoreJournal } from './restore_journal';
import type { RestoreJournalPort } from './restore_journal_port';

interface RestoreJournalStoreParts {
  readonly files: FileSystem;
  /** The backup's. */
  readonly folder: string;
  /** Also true while the profile changes. */
  readonly decoyLoaded: () => boolean;
}

/** Keeps the journal on this device. For a decoy profile there is none, and that of the real one stays as it is. */
export class RestoreJournalStore implements RestoreJournalPort {
  readonly #file: LocalStateFile;
  readonly #decoyLoaded: () => boolean;

  constructor({ decoyLoaded, files, folder }: RestoreJournalStoreParts) {
    this.#file = new LocalStateFile(
      files,
      `${folder}/state/restore_journal.json`,
      'tw-backup-restore-journal',
    );
    this.#decoyLoaded = decoyLoaded;
  }

  /** One that can't be understood counts as none: what it says was restored is found on the device anyway. */
  async read(): Promise<RestoreJournal | null> {
    if (this.#decoyLoaded()) {
      return null;
    }
    const { journal } = await this.#file.read();
    try {
      return journal === undefined ? null : RestoreJournal.fromJson(journal);
    } catch (error) {
      if (error instanceof FormatException) {
        return null;
      }
      throw error;
    }
  }

  async write(journal: RestoreJournal): Promise<void> {
    if (!this.#decoyLoaded()) {
      await this.#file.write({ journal: journal.toJson() });
    }
  }

  async clear(): Promise<void> {
    if (!this.#decoyLoaded()) {
      await this.#file.delete();
    }
  }
}

export const restoreJournalStoreToken = token<RestoreJournalStore>('RestoreJournalStore');
