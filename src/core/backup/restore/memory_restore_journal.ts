import type { RestoreJournal } from './restore_journal';
import type { RestoreJournalPort } from './restore_journal_port';

/** For restores that don't go on after the app was closed. */
export class MemoryRestoreJournal implements RestoreJournalPort {
  #journal: RestoreJournal | null = null;

  async read(): Promise<RestoreJournal | null> {
    return this.#journal;
  }

  async write(journal: RestoreJournal): Promise<void> {
    this.#journal = journal;
  }

  async clear(): Promise<void> {
    this.#journal = null;
  }
}
