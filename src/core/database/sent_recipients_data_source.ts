/*
 * Keeps the address and alias of each sent transaction in `sent_recipients`, keyed by wallet and
 * transaction id. Single lookups and whole-wallet reads yield `SentRecipient` values without the
 * key, while `allRows` and `changeAll` work on full rows across wallets. The row helpers at the
 * end translate between column names and fields, and every read or write goes through the shared
 * cache access functions.
 */
import type { SqlRow } from '#/platform/databases/databases';
import { token } from '#/toolkit/locator';
import type { AppDatabase } from './app_database';
import { accessCache, readCacheOr } from './cache_access';
import { changeRows, type RowEdit, type TransactionKey } from './change_rows';
import { insertOrReplace } from './insert_or_replace';
import { textOf } from './row_values';
import { SentRecipient } from './sent_recipient';

export interface SentRecipientRow extends TransactionKey {
  readonly address: string;
  readonly alias: string;
}

/** To whom each transaction of ours went. Not every chain can tell that later, and none knows the alias. */
export class SentRecipientsDataSource {
  readonly #database: AppDatabase;

  constructor(database: AppDatabase) {
    this.#database = database;
  }

  /**
   * The primary key is wallet and transaction, so remembering the same one again replaces the
   * whole row: an empty alias overwrites one that was stored before.
   */
  remember(recipient: SentRecipientRow): Promise<void> {
    return accessCache(this.#database, 'Failed to remember recipient', (database) =>
      database.batch([insertOrReplace('sent_recipients', toRow(recipient))]),
    );
  }

  recipientFor({ txId, walletId }: TransactionKey): Promise<SentRecipient | null> {
    return accessCache(this.#database, 'Failed to read recipient', async (database) => {
      const [row] = await database.query(
        'SELECT address, alias FROM sent_recipients WHERE wallet_id = ? AND tx_id = ? LIMIT 1',
        [walletId, txId],
      );
      // With no match the destructured row is undefined, which becomes null here.
      return row ? recipientOf(row) : null;
    });
  }

  /** By transaction id. Empty when the database fails. */
  allForWallet(walletId: string): Promise<ReadonlyMap<string, SentRecipient>> {
    return readCacheOr(this.#database, new Map(), async (database) => {
      const rows = await database.query(
        'SELECT tx_id, address, alias FROM sent_recipients WHERE wallet_id = ?',
        [walletId],
      );
      // Transaction ids are unique within one wallet by the primary key, so no map entry displaces
      // another.
      return new Map(rows.map((row) => [textOf(row.tx_id), recipientOf(row)]));
    });
  }

  /**
   * Deleting a row that doesn't exist changes nothing and isn't an error of the statement.
   */
  forget({ txId, walletId }: TransactionKey): Promise<void> {
    return accessCache(this.#database, 'Failed to forget recipient', async (database) => {
      await database.execute('DELETE FROM sent_recipients WHERE wallet_id = ? AND tx_id = ?', [
        walletId,
        txId,
      ]);
    });
  }

  /** Those of all wallets. */
  allRows(): Promise<SentRecipientRow[]> {
    return accessCache(this.#database, 'Failed to read recipients', async (database) => {
      // `fromRow` needs all four columns: one left out of this list would silently read as an
      // empty text.
      const rows = await database.query('SELECT wallet_id, tx_id, address, alias FROM sent_recipients');
      return rows.map(fromRow);
    });
  }

  /** Makes of those of all wallets what `edit` says, before anybody else changes one. */
  changeAll(edit: RowEdit<SentRecipientRow>): Promise<void> {
    return changeRows(
      this.#database,
      'Failed to change recipients',
      { table: 'sent_recipients', read: fromRow, write: toRow },
      edit,
    );
  }
}

/**
 * Must stay the inverse of `toRow`, because `changeAll` reads with one and writes with the other.
 */
function fromRow(row: SqlRow): SentRecipientRow {
  return {
    walletId: textOf(row.wallet_id),
    txId: textOf(row.tx_id),
    address: textOf(row.address),
    alias: textOf(row.alias),
  };
}

/**
 * The keys become column names in the SQL text, so they must match the schema exactly.
 */
function toRow({ address, alias, txId, walletId }: SentRecipientRow): SqlRow {
  return { wallet_id: walletId, tx_id: txId, address, alias };
}

function recipientOf(row: SqlRow): SentRecipient {
  return new SentRecipient({ address: textOf(row.address), alias: textOf(row.alias) });
}

export const sentRecipientsDataSourceToken = token<SentRecipientsDataSource>('SentRecipientsDataSource');
