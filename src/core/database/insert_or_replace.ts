import type { SqlStatement, SqlValue } from '#/platform/databases/databases';

/**
 * Writes a row in place of the one with the same primary key:
 *
 *     insertOrReplace('tx_notes', { wallet_id: walletId, tx_id: txId, note, updated_at: now });
 *
 * Table and column names are part of the statement, so they are never taken from outside.
 */
export function insertOrReplace(
  table: string,
  row: Readonly<Record<string, SqlValue>>,
): Required<SqlStatement> {
  const columns = Object.keys(row);
  return {
    sql: `INSERT OR REPLACE INTO ${table} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`,
    values: Object.values(row),
  };
}
