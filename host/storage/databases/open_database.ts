import { statSync } from 'node:fs';
import { DatabaseError } from '#/platform/databases/databases';
import { setDatabaseAside } from './database_file';
import type { OpenedFile } from './opened_file';
import { SqlConnection } from './sql_connection';

/** Opens or begins it. Where it is damaged a new one takes its place. */
export function openDatabase(file: string): OpenedFile {
  const isNew = !statSync(file, { throwIfNoEntry: false });
  const connection = openWhole(file);
  if (connection) {
    return { connection, isNew, loss: null };
  }
  setDatabaseAside(file);
  return { connection: SqlConnection.openFile(file), isNew: true, loss: 'damaged' };
}

/** Null when it is damaged. Any other trouble throws: it may pass, and says nothing about what lies there. */
function openWhole(file: string): SqlConnection | null {
  // Whatever is put there, a database has something in it from its first moment.
  if (statSync(file, { throwIfNoEntry: false })?.size === 0) {
    return null;
  }
  let connection: SqlConnection | null = null;
  try {
    connection = SqlConnection.openFile(file);
    if (connection.isWhole()) {
      return connection;
    }
    connection.close();
    return null;
  } catch (error) {
    connection?.close();
    if (error instanceof DatabaseError && error.code === 'Damaged') {
      return null;
    }
    throw error;
  }
}
