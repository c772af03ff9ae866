/*
 * Keeps an open connection for each file in a map and offers functions that name a database by its
 * file, so a caller never holds a connection itself. `open` must come before the statements, which
 * look the connection up and throw `Closed` when there is none; `close` takes it out of the map
 * again. Files and memory differ just in the storage that is passed in.
 */
import { DatabaseError, type SqlRow, type SqlStatement, type SqlValue } from '#/platform/databases/databases';
import { removeDatabase } from './database_file';
import { openDatabase } from './open_database';
import type { OpenedFile, OpenOutcome } from './opened_file';
import type { SqlConnection } from './sql_connection';

/** Where databases are kept: in files, or in memory for tests. */
export interface SqlStorage {
  open(file: string): OpenedFile;
  close(connection: SqlConnection): void;
  remove(file: string): void;
}

export const fileStorage: SqlStorage = {
  open: openDatabase,
  close: (connection) => connection.close(),
  remove: removeDatabase,
};

/** All work on databases by file. It runs in a thread of its own, one call after the other. */
export function createSqlFunctions(storage: SqlStorage) {
  const connections = new Map<string, SqlConnection>();
  const connection = (file: string) => {
    const found = connections.get(file);
    if (!found) {
      throw new DatabaseError('Closed', 'The database is closed.');
    }
    return found;
  };
  return {
    /** Does nothing when it is open. */
    open(file: string): OpenOutcome {
      // A loss belongs to the call that really opened the file, so a repeated one answers `null`.
      if (connections.has(file)) {
        return { isNew: false, loss: null };
      }
      const { connection, isNew, loss } = storage.open(file);
      // Not reached when opening throws, so a failed file leaves no entry and can be tried again.
      connections.set(file, connection);
      return { isNew, loss };
    },
    query: (file: string, sql: string, values: readonly SqlValue[]): SqlRow[] =>
      connection(file).query(sql, values),
    execute: (file: string, sql: string, values: readonly SqlValue[]): number =>
      connection(file).execute(sql, values),
    batch: (file: string, statements: readonly SqlStatement[]): void => connection(file).batch(statements),
    begin: (file: string): void => connection(file).begin(),
    commit: (file: string): void => connection(file).commit(),
    rollBack: (file: string): void => connection(file).rollBack(),
    close(file: string): void {
      const closed = connections.get(file);
      // The entry goes before the closing, so a connection whose closing throws is not found
      // again.
      connections.delete(file);
      if (closed) {
        storage.close(closed);
      }
    },
    // Leaves the map alone: the caller has to close the file first.
    remove: (file: string): void => storage.remove(file),
  };
}

export type SqlFunctions = ReturnType<typeof createSqlFunctions>;

/** Runs one of the functions, wherever they are. */
export type CallSql = <Name extends keyof SqlFunctions>(
  name: Name,
  ...values: Parameters<SqlFunctions[Name]>
) => Promise<ReturnType<SqlFunctions[Name]>>;
