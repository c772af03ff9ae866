import type { SqlStatement, SqlValue } from '#/platform/databases/databases';

/**
 * Writes rows in place of those with the same primary keys:
 *
 *     insertOrReplace('tx_notes', { wallet_id: walletId, tx_id: txId, note, updated_at: now });
 *
 * Table and column names are part of the statement, so they are never taken from outside. All rows have the columns of
 * the first.
 */
export function insertOrReplace(
  table: string,
  row: Readonly<Record<string, SqlValue>>,
  ...more: ReadonlyArray<Readonly<Record<string, SqlValue>>>
): Required<SqlStatement> {
  const columns = Object.keys(row);
  const places = `(${columns.map(() => '?').join(', ')})`;
  const rows = [row, ...more];
  return {
    sql: `INSERT OR REPLACE INTO ${table} (${columns.join(', ')}) VALUES ${rows.map(() => places).join(', ')}`,
    values: rows.flatMap((values) => columns.map((column) => values[column] ?? null)),
  };
}
