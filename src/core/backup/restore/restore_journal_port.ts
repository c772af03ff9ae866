import type { RestoreJournal } from './restore_journal';

/** Where a restore notes how far it has come. */
export interface RestoreJournalPort {
  read(): Promise<RestoreJournal | null>;
  write(journal: RestoreJournal): Promise<void>;
  clear(): Promise<void>;
}
