/*
 * Reads and writes the table "tx_notes", in which a note is found by its wallet and transaction
 * together. `TransactionNoteModel` converts between rows and notes. Methods that use `accessCache`
 * reject when the database fails, and the repository turns that into a failed result. Those that
 * use `readCacheOr` give an empty collection instead, so their callers can't tell a failure from a
 * wallet without notes.
 */
import { token } from '#/toolkit/locator';
import type { AppDatabase } from '../database/app_database';
import { accessCache, readCacheOr } from '../database/cache_access';
import { changeRows, type RowEdit } from '../database/change_rows';
import { insertOrReplace } from '../database/insert_or_replace';
import { textOf } from '../database/row_values';
import type { TransactionNote } from './transaction_note';
import { TransactionNoteModel } from './transaction_note_model';

/**
 * Both ids are needed, since the same transaction may have a note in more than one wallet.
 */
type NoteKey = Pick<TransactionNote, 'txId' | 'walletId'>;

/** The notes in the loaded profile's database. */
export class NotesLocalDataSource {
  readonly #database: AppDatabase;

  constructor(database: AppDatabase) {
    this.#database = database;
  }

  upsertNote(note: TransactionNote): Promise<void> {
    return accessCache(this.#database, 'Failed to save note', (database) =>
      database.batch([insertOrReplace('tx_notes', TransactionNoteModel.toRow(note))]),
    );
  }

  getNote({ txId, walletId }: NoteKey): Promise<TransactionNote | null> {
    return accessCache(this.#database, 'Failed to read note', async (database) => {
      // Without a match the list is empty and `row` is undefined, which becomes null below.
      const [row] = await database.query('SELECT * FROM tx_notes WHERE wallet_id = ? AND tx_id = ? LIMIT 1', [
        walletId,
        txId,
      ]);
      return row ? TransactionNoteModel.fromRow(row) : null;
    });
  }

  deleteNote({ txId, walletId }: NoteKey): Promise<void> {
    return accessCache(this.#database, 'Failed to delete note', async (database) => {
      // Deleting a note that doesn't exist matches no row and is no error.
      await database.execute('DELETE FROM tx_notes WHERE wallet_id = ? AND tx_id = ?', [walletId, txId]);
    });
  }

  /** The texts by transaction id. Empty when the database fails. */
  allForWallet(walletId: string): Promise<ReadonlyMap<string, string>> {
    return readCacheOr(this.#database, new Map(), async (database) => {
      const rows = await database.query('SELECT tx_id, note FROM tx_notes WHERE wallet_id = ?', [walletId]);
      return new Map(rows.map((row) => [textOf(row.tx_id), textOf(row.note)]));
    });
  }

  /** Empty when the database fails. */
  allRowsForWallet(walletId: string): Promise<TransactionNote[]> {
    return readCacheOr(this.#database, [], async (database) => {
      const rows = await database.query('SELECT * FROM tx_notes WHERE wallet_id = ?', [walletId]);
      // `fromRow` can be passed on without its object because it doesn't use `this`.
      return rows.map(TransactionNoteModel.fromRow);
    });
  }

  /** Those of all wallets. */
  allRows(): Promise<TransactionNote[]> {
    // Rejects on failure: an empty list would look as if there were no notes at all.
    return accessCache(this.#database, 'Failed to read notes', async (database) =>
      (await database.query('SELECT * FROM tx_notes')).map(TransactionNoteModel.fromRow),
    );
  }

  /** Makes of the notes of all wallets what `edit` says, before anybody else changes one. */
  changeAll(edit: RowEdit<TransactionNote>): Promise<void> {
    // The same two conversions as everywhere else, so changed rows keep the format that the other
    // methods read.
    const { fromRow: read, toRow: write } = TransactionNoteModel;
    return changeRows(this.#database, 'Failed to change notes', { table: 'tx_notes', read, write }, edit);
  }
}

export const notesLocalDataSourceToken = token<NotesLocalDataSource>('NotesLocalDataSource');
