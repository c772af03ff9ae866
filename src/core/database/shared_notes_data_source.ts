import type { SqlRow } from '#/platform/databases/databases';
import { token } from '#/toolkit/locator';
import type { AppDatabase } from './app_database';
import { accessCache, readCacheOr } from './cache_access';
import { insertOrReplace } from './insert_or_replace';
import { numberOf, textOf } from './row_values';

/** An edit made on this device that waits to be pushed. Times are in milliseconds. */
export interface DirtyNoteRow {
  readonly txHash: string;
  readonly note: string;
  readonly updatedAt: number;
  readonly deleted: boolean;
}

/** What another device that holds the same wallet has written. */
export interface SharedNoteRow extends DirtyNoteRow {
  readonly deviceId: string;
  readonly author: string;
}

const largestPush = 15;

/** Notes that the holders of one wallet share. */
export class SharedNotesDataSource {
  readonly #database: AppDatabase;

  constructor(database: AppDatabase) {
    this.#database = database;
  }

  /** Replaces an edit of the same transaction that still waits. */
  enqueueDirty({ txHash, note, deleted, updatedAt }: DirtyNoteRow, walletId: string): Promise<void> {
    const row = {
      wallet_id: walletId,
      tx_hash: txHash,
      note,
      deleted: Number(deleted),
      updated_at: updatedAt,
    };
    return accessCache(this.#database, 'Failed to queue a shared note', (database) =>
      database.batch([insertOrReplace('shared_notes_dirty', row)]),
    );
  }

  /** The oldest waiting edits. They keep waiting until `clearDirtyIfUnchanged`. Empty when the database fails. */
  takeDirty(walletId: string): Promise<DirtyNoteRow[]> {
    return readCacheOr(this.#database, [], async (database) => {
      const rows = await database.query(
        `SELECT tx_hash, note, updated_at, deleted FROM shared_notes_dirty
          WHERE wallet_id = ? ORDER BY updated_at ASC LIMIT ${largestPush}`,
        [walletId],
      );
      return rows.map(editOf);
    });
  }

  /** An edit made since the push was taken has another time, and goes on waiting. */
  clearDirtyIfUnchanged({
    txHash,
    updatedAt,
    walletId,
  }: Pick<DirtyNoteRow, 'txHash' | 'updatedAt'> & { readonly walletId: string }): Promise<void> {
    return accessCache(this.#database, 'Failed to clear a queued shared note', async (database) => {
      await database.execute(
        'DELETE FROM shared_notes_dirty WHERE wallet_id = ? AND tx_hash = ? AND updated_at = ?',
        [walletId, txHash, updatedAt],
      );
    });
  }

  async upsertRemote(notes: readonly SharedNoteRow[], walletId: string): Promise<void> {
    if (notes.length === 0) {
      return;
    }
    const rows = notes.map(({ txHash, deviceId, author, note, updatedAt, deleted }) => ({
      wallet_id: walletId,
      tx_hash: txHash,
      device_id: deviceId,
      author,
      note,
      updated_at: updatedAt,
      deleted: Number(deleted),
    }));
    await accessCache(this.#database, 'Failed to cache shared notes', (database) =>
      database.batch(rows.map((row) => insertOrReplace('shared_notes_remote', row))),
    );
  }

  /** When each note was written, by "transaction hash|device id". Empty when the database fails. */
  async updatedAtFor(txHashes: Iterable<string>, walletId: string): Promise<ReadonlyMap<string, number>> {
    const hashes = [...new Set(txHashes)];
    if (hashes.length === 0) {
      return new Map();
    }
    return readCacheOr(this.#database, new Map(), async (database) => {
      const rows = await database.query(
        `SELECT tx_hash, device_id, updated_at FROM shared_notes_remote
          WHERE wallet_id = ? AND tx_hash IN (${hashes.map(() => '?').join(',')})`,
        [walletId, ...hashes],
      );
      return new Map(rows.map((row) => [`${row.tx_hash}|${row.device_id}`, numberOf(row.updated_at)]));
    });
  }

  /** Empty when the database fails. */
  forTx(txHash: string, walletId: string): Promise<SharedNoteRow[]> {
    return readCacheOr(this.#database, [], async (database) => {
      const rows = await database.query(
        `SELECT tx_hash, device_id, author, note, updated_at, deleted FROM shared_notes_remote
          WHERE wallet_id = ? AND tx_hash = ?`,
        [walletId, txHash],
      );
      return rows.map((row) => ({
        ...editOf(row),
        deviceId: textOf(row.device_id),
        author: textOf(row.author),
      }));
    });
  }

  clearAll(walletId: string): Promise<void> {
    return accessCache(this.#database, 'Failed to clear shared notes', (database) =>
      database.batch(
        ['shared_notes_remote', 'shared_notes_dirty'].map((table) => ({
          sql: `DELETE FROM ${table} WHERE wallet_id = ?`,
          values: [walletId],
        })),
      ),
    );
  }
}

function editOf(row: SqlRow): DirtyNoteRow {
  return {
    txHash: textOf(row.tx_hash),
    note: textOf(row.note),
    updatedAt: numberOf(row.updated_at),
    deleted: numberOf(row.deleted) !== 0,
  };
}

export const sharedNotesDataSourceToken = token<SharedNotesDataSource>('SharedNotesDataSource');
