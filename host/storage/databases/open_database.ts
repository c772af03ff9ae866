import { SqlConnection } from './sql_connection';
import type { OpenedFile } from './sql_functions';

export function openDatabase(file: string): OpenedFile {
  return { connection: SqlConnection.openFile(file), loss: null };
}
