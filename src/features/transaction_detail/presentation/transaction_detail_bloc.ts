/*
 * Holds the state of one transaction: the transfer, the user's note and the notes of others. A
 * start event loads them together, a refresh reads the transfer and the user's note again, and
 * both note events write through one shared method. Reads and writes can overlap, so a count of
 * successful changes tells a slow read that its answer is out of date. The status turns ready with
 * the load and does not go back.
 */
import { type Result, valueOr } from '#/core/error/result';
import type { DeleteNote } from '#/core/notes/delete_note';
import type { GetNote } from '#/core/notes/get_note';
import type { SaveNote } from '#/core/notes/save_note';
import { SaveNoteParams } from '#/core/notes/save_note_params';
import type { SharedNotesSyncService } from '#/core/shared_notes/shared_notes_sync_service';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import type { GetCachedTransfer } from '../domain/get_cached_transfer';
import {
  type TransactionDetailEvent,
  TransactionDetailNoteCleared,
  TransactionDetailNoteSaved,
  TransactionDetailRefreshed,
  TransactionDetailStarted,
} from './transaction_detail_event';
import { TransactionDetailState } from './transaction_detail_state';

export interface OpenedTransaction {
  readonly txId: string;
  /** Null when the page was opened with the id alone. */
  readonly transfer: WalletTransfer | null;
}

/**
 * Each part is narrowed to what the bloc calls, so that a plain object with those methods will do
 * in its place.
 */
interface TransactionDetailParts {
  readonly getNote: Pick<GetNote, 'call'>;
  readonly saveNote: Pick<SaveNote, 'call'>;
  readonly deleteNote: Pick<DeleteNote, 'call'>;
  readonly getCachedTransfer: Pick<GetCachedTransfer, 'call'>;
  readonly sharedNotes: Pick<SharedNotesSyncService, 'coHolderNotesFor' | 'isEnabledForSession'>;
}

type Emit = Emitter<TransactionDetailState>;

/** One transaction with what the user, and others who hold the wallet, have noted about it. */
export class TransactionDetailBloc extends Bloc<TransactionDetailEvent, TransactionDetailState> {
  readonly #txId: string;
  readonly #parts: TransactionDetailParts;
  /** How often the user has changed the note here. */
  #noteChanges = 0;

  constructor({ txId, transfer }: OpenedTransaction, parts: TransactionDetailParts) {
    super(
      new TransactionDetailState({
        status: 'loading',
        transfer,
        note: null,
        isSavingNote: false,
        failure: null,
        coHolderNotes: [],
        sharedNotesEnabled: false,
      }),
    );
    this.#txId = txId;
    this.#parts = parts;
    this.on(TransactionDetailStarted, (_, emit) => this.#load(emit));
    this.on(TransactionDetailRefreshed, (_, emit) => this.#refresh(emit));
    // The state gets the trimmed note, or null for a blank one, while saveNote gets the text as
    // typed: ' for Ann\n' shows as 'for Ann'.
    this.on(TransactionDetailNoteSaved, ({ note }, emit) =>
      this.#change(
        note.trim() || null,
        () => this.#parts.saveNote.call(new SaveNoteParams({ txId: this.#txId, note })),
        emit,
      ),
    );
    this.on(TransactionDetailNoteCleared, (_, emit) =>
      this.#change(null, () => this.#parts.deleteNote.call(this.#txId), emit),
    );
  }

  /** All at once, so that all of it is asked of the wallet that is open now. */
  async #load(emit: Emit): Promise<void> {
    const { getNote, sharedNotes } = this.#parts;
    // The cache is read only when the page was given no transfer. A note that could not be read
    // counts as none here.
    const [transfer, note, coHolderNotes] = await Promise.all([
      this.state.transfer ?? this.#readCached(),
      getNote.call(this.#txId).then((result) => valueOr(result, null)),
      sharedNotes.coHolderNotesFor(this.#txId),
    ]);
    // A save that ended during these reads has raised the count, and its note wins over the one
    // that was read. Otherwise a slow load would bring the old note back.
    emit(
      this.state.copyWith({
        status: 'ready',
        transfer,
        note: this.#noteChanges > 0 ? this.state.note : (note?.note ?? null),
        coHolderNotes,
        sharedNotesEnabled: sharedNotes.isEnabledForSession(),
      }),
    );
  }

  /** The pages below this one read the history on, and what they read is kept. It has no fee, privacy or purpose. */
  async #refresh(emit: Emit): Promise<void> {
    // The two may end in either order, as each copies the state of that moment and changes only
    // its own field.
    await Promise.all([this.#refreshTransfer(emit), this.#refreshNote(emit)]);
  }

  /** A backup may have brought another one. */
  async #refreshNote(emit: Emit): Promise<void> {
    // Remembered before the read. If a save ends meanwhile and makes 1 of 0, the answer may be
    // older than the note on the page.
    const changes = this.#noteChanges;
    // A read during a save could give the old text, and before the page is ready the load brings
    // the note itself.
    if (this.state.isSavingNote || this.state.status !== 'ready') {
      return;
    }
    const stored = await this.#parts.getNote.call(this.#txId);
    // A failed read leaves the note as it is, while a good one that found nothing clears it.
    if (stored.ok && changes === this.#noteChanges) {
      emit(this.state.copyWith({ note: stored.value?.note ?? null }));
    }
  }

  async #refreshTransfer(emit: Emit): Promise<void> {
    const cached = await this.#readCached();
    if (cached) {
      const { confirmations, timestamp } = cached;
      // Takes only these two fields from the cache, so that the page keeps what its own transfer
      // knew. With 1 confirmation and a fee of 3 here, and 4 and no fee there, the result is 4 and
      // 3. A page without a transfer takes the cached one whole.
      const transfer = this.state.transfer?.copyWith({ confirmations, timestamp }) ?? cached;
      emit(this.state.copyWith({ transfer }));
    }
  }

  /**
   * A failed read looks like a missing row. After either, a refresh leaves the transfer alone.
   */
  async #readCached(): Promise<WalletTransfer | null> {
    return valueOr(await this.#parts.getCachedTransfer.call(this.#txId), null);
  }

  /**
   * Saves and deletions both come through here: write does the storing, and note is what the state
   * shows if that succeeds. On a failure the earlier note stays.
   */
  async #change(note: string | null, write: () => Promise<Result<void>>, emit: Emit): Promise<void> {
    emit(this.state.copyWith({ isSavingNote: true, failure: null }));
    const result = await write();
    // A failed write changed nothing, so a read under way may still be used. The count goes up
    // before the state is emitted, so no read can slip in between.
    this.#noteChanges += result.ok ? 1 : 0;
    emit(
      this.state.copyWith(
        result.ok ? { isSavingNote: false, note } : { isSavingNote: false, failure: result.failure },
      ),
    );
  }
}

/**
 * The second type is what the page hands over when it asks for a bloc.
 */
export const transactionDetailBlocToken = token<TransactionDetailBloc, OpenedTransaction>(
  'TransactionDetailBloc',
);
