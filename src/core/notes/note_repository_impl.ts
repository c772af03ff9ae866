/*
 * Stores notes in the local database and tells those who share the wallet about each edit. A save
 * with blank text takes the same path as a deletion. On both paths the row is changed first and
 * the edit reported after it, so a write that failed is never reported. Errors inside that work
 * come back as failed results instead of rejections.
 */
import { failureOf } from '../error/failure_of';
import { CacheFailure } from '../error/failures';
import { attempt, type Result } from '../error/result';
import { sessionWalletId } from '../session/session_wallet_id';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import type { NoteEdit, SharedNotesSyncService } from '../shared_notes/shared_notes_sync_service';
import type { NoteRepository } from './note_repository';
import type { NotesLocalDataSource } from './notes_local_data_source';
import type { SaveNoteParams } from './save_note_params';
import { TransactionNote } from './transaction_note';

interface NoteRepositoryParts {
  readonly notes: NotesLocalDataSource;
  readonly session: Pick<WalletSessionManager, 'walletId'>;
  readonly sharedNotes: Pick<SharedNotesSyncService, 'recordLocalEdit' | 'timeOfEdit'>;
}

export class NoteRepositoryImpl implements NoteRepository {
  readonly #parts: NoteRepositoryParts;

  constructor(parts: NoteRepositoryParts) {
    this.#parts = parts;
  }

  /**
   * The default is evaluated during the call, before anything is awaited. If another wallet opens
   * while the write runs, the note still goes to the one that was open at the start.
   */
  saveNote({ txId, note, walletId = this.#walletId }: SaveNoteParams): Promise<Result<void>> {
    const text = note.trim();
    if (text === '') {
      return this.#delete(txId, walletId);
    }
    const { notes, sharedNotes } = this.#parts;
    const updatedAt = new Date(sharedNotes.timeOfEdit(walletId));
    return guarded('Failed to save note', async () => {
      await notes.upsertNote(new TransactionNote({ walletId, txId, note: text, updatedAt }));
      // Awaited, so that the save doesn't count as done until the edit is recorded for sharing.
      await this.#report({ txId, note: text, deleted: false }, walletId);
    });
  }

  getNote(txId: string): Promise<Result<TransactionNote | null>> {
    const walletId = this.#walletId;
    return guarded('Failed to read note', () => this.#parts.notes.getNote({ txId, walletId }));
  }

  deleteNote(txId: string): Promise<Result<void>> {
    return this.#delete(txId, this.#walletId);
  }

  get #walletId(): string {
    return sessionWalletId(this.#parts.session);
  }

  #delete(txId: string, walletId: string): Promise<Result<void>> {
    return guarded('Failed to delete note', async () => {
      await this.#parts.notes.deleteNote({ txId, walletId });
      await this.#report({ txId, note: '', deleted: true }, walletId);
    });
  }

  /** Those who hold the wallet that is open by now may be others than those of the edited one. */
  async #report(edit: NoteEdit, walletId: string): Promise<void> {
    const { session, sharedNotes } = this.#parts;
    // Compares with the raw id of the session, not with `#walletId`: without an open wallet it is
    // null, nothing matches, and the edit stays local.
    if (session.walletId === walletId) {
      await sharedNotes.recordLocalEdit(edit);
    }
  }
}

/**
 * The message of the failure starts with `operation`, "Failed to save note: Error: disk" for
 * example.
 */
function guarded<T>(operation: string, work: () => Promise<T>): Promise<Result<T>> {
  return attempt(work, (error) => failureOf(error, CacheFailure, operation));
}
