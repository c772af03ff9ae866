import type { SharedNotesDataSource } from '../database/shared_notes_data_source';
import type { NotesKeys } from './notes_keys';
import type { SharedNotesApi, SharedNotesOutcome } from './shared_notes_api';
import type { SharedNotesConfigStore } from './shared_notes_config_store';

/** What brings the notes of one wallet to the server and back once. */
export interface NotesPass {
  readonly walletId: string;
  readonly keys: NotesKeys;
  /** Of this installation. */
  readonly deviceId: string;
  readonly config: SharedNotesConfigStore;
  readonly store: SharedNotesDataSource;
  readonly api: SharedNotesApi;
  /**
   * False once the wallet was closed or its notes are no longer shared. Asked after every wait, right before something
   * is sent or stored: another profile's database may be open by then.
   */
  isLive(): boolean;
  /** Told of every answer of the server. */
  heed(outcome: SharedNotesOutcome): void;
}
