import type { SqlRow } from '#/platform/databases/databases';
import type { AppDatabase } from './app_database';
import { accessCache } from './cache_access';
import { insertOrReplace } from './insert_or_replace';

/** What a transaction of a wallet is known by. */
export interface TransactionKey {
  readonly txId: string;
  readonly walletId: string;
}

export interface RowChanges<Row> {
  /** They take the places of those with the same keys. */
  readonly written: readonly Row[];
  readonly deleted: readonly TransactionKey[];
}

export type RowEdit<Row> = (rows: readonly Row[]) => Promise<RowChanges<Row>>;

interface RowFormat<Row> {
  readonly table: 'sent_recipients' | 'tx_notes';
  readonly read: (row: SqlRow) => Row;
  readonly write: (row: Row) => SqlRow;
}

/** As many as SQLite surely takes in one statement. */
const rowsAtOnce = 500;

/**
 * Makes of all rows of a table what `edit` says, before anybody else changes one: they wait for it. All of it or nothing.
 */
export function changeRows<Row>(
  appDatabase: AppDatabase,
  failure: string,
  { read, table, write }: RowFormat<Row>,
  edit: RowEdit<Row>,
): Promise<void> {
  return accessCache(appDatabase, failure, (database) =>
    database.transaction(async (transaction) => {
      const { deleted, written } = await edit((await transaction.query(`SELECT * FROM ${table}`)).map(read));
      for (let start = 0; start < deleted.length; start += rowsAtOnce) {
        const keys = deleted.slice(start, start + rowsAtOnce);
        await transaction.execute(
          `DELETE FROM ${table} WHERE (wallet_id, tx_id) IN (VALUES ${keys.map(() => '(?, ?)').join(', ')})`,
          keys.flatMap(({ txId, walletId }) => [walletId, txId]),
        );
      }
      for (let start = 0; start < written.length; start += rowsAtOnce) {
        const [first, ...more] = written.slice(start, start + rowsAtOnce).map(write);
        if (first) {
          const { sql, values } = insertOrReplace(table, first, ...more);
          await transaction.execute(sql, values);
        }
      }
    }),
  );
}
