import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { SaveNoteParams } from './save_note_params';
import type { TransactionNote } from './transaction_note';

/** The notes of the wallet that is open at the time of the call. */
export interface NoteRepository {
  /** Takes the place of the note that was there. A blank one deletes it. */
  saveNote(params: SaveNoteParams): Promise<Result<void>>;
  /** Null when there is none. */
  getNote(txId: string): Promise<Result<TransactionNote | null>>;
  deleteNote(txId: string): Promise<Result<void>>;
}

export const noteRepositoryToken = token<NoteRepository>('NoteRepository');
