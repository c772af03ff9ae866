import { closeSync, existsSync, fsyncSync, openSync, renameSync, rmSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import sqlite, { type Database, type Statement } from 'node-sqlite3-wasm';
import { DatabaseError, type SqlRow, type SqlStatement, type SqlValue } from '#/platform/databases/databases';
import { checkStatement } from './check_statement';
import { openError, preparationError, runError } from './sql_errors';

/** One open database. Everything here is synchronous and keeps its thread busy. */
export class SqlConnection {
  readonly #database: Database;
  #inTransaction = false;

  private constructor(database: Database) {
    this.#database = database;
  }

  static openInMemory(): SqlConnection {
    const database = new sqlite.Database(':memory:');
    database.exec('PRAGMA foreign_keys = ON');
    return new SqlConnection(database);
  }

  /** The caller is the only one who opens this file, in any process. */
  static openFile(file: string): SqlConnection {
    try {
      // Trouble with looking is an error: a new database would take the place of the old one.
      if (!statSync(file, { throwIfNoEntry: false })) {
        createDurable(file);
      }
      return new SqlConnection(openDurable(file));
    } catch (error) {
      throw openError(error);
    }
  }

  query(sql: string, values: readonly SqlValue[]): SqlRow[] {
    checkStatement(sql);
    return this.#run(sql, values, (statement, bound) => statement.all(bound) as SqlRow[]);
  }

  execute(sql: string, values: readonly SqlValue[]): number {
    const { changesRows } = checkStatement(sql);
    return this.#run(sql, values, (statement, bound) => {
      const { changes } = statement.run(bound);
      // After any other statement the library repeats the count of the one before.
      return changesRows ? changes : 0;
    });
  }

  batch(statements: readonly SqlStatement[]): void {
    this.begin();
    try {
      for (const { sql, values = [] } of statements) {
        this.execute(sql, values);
      }
      this.commit();
    } catch (error) {
      this.rollBack();
      throw error;
    }
  }

  begin(): void {
    this.#control('BEGIN IMMEDIATE');
    this.#inTransaction = true;
  }

  /** When it fails, nothing of the transaction took effect. */
  commit(): void {
    try {
      this.#requireWholeTransaction();
      this.#control('COMMIT');
      this.#inTransaction = false;
    } catch (error) {
      this.rollBack();
      throw error;
    }
  }

  rollBack(): void {
    this.#inTransaction = false;
    if (this.#database.inTransaction) {
      this.#control('ROLLBACK');
    }
  }

  close(): void {
    this.#database.close();
  }

  #run<T>(sql: string, values: readonly SqlValue[], use: (statement: Statement, bound: SqlValue[]) => T): T {
    this.#requireWholeTransaction();
    let statement: Statement;
    try {
      statement = this.#database.prepare(sql);
    } catch (error) {
      throw preparationError(error);
    }
    try {
      return use(statement, values.map(bindable));
    } catch (error) {
      throw runError(error);
    } finally {
      finalize(statement);
    }
  }

  /** A full disk, for one, ends a transaction by itself; what came next would take effect on its own. */
  #requireWholeTransaction(): void {
    if (this.#inTransaction && !this.#database.inTransaction) {
      throw new DatabaseError('TransactionEnded', 'The transaction was rolled back after an error.');
    }
  }

  #control(sql: string): void {
    try {
      this.#database.exec(sql);
    } catch (error) {
      throw runError(error);
    }
  }
}

/** Removes a closed database with its side files, for good even when the power fails next. */
export function removeDatabase(file: string): void {
  const folder = dirname(file);
  if (!existsSync(folder)) {
    return;
  }
  for (const name of [file + unfinished, file]) {
    // The database itself goes last: while it is there, something is left to remove.
    for (const suffix of ['-wal', '-shm', '-journal', '.lock', '']) {
      rmSync(name + suffix, { recursive: true, force: true });
    }
  }
  flushFolder(folder);
}

const unfinished = '.new';

/** Elsewhere first: a power cut during the very first write would leave a file that never opens again. */
function createDurable(file: string): void {
  // The log of a database that was deleted without it would be taken for the new one's.
  removeDatabase(file);
  openDurable(file + unfinished).close();
  renameSync(file + unfinished, file);
}

/**
 * A committed write survives a killed process and a power cut only with exactly these settings: after
 * either, this build of the library never rolls back the journal that it keeps by default, and the file
 * stays damaged. A write-ahead log doesn't depend on that. Here it needs the exclusive lock, and a first
 * read, so that the log is there to be made durable in its folder.
 */
function openDurable(file: string): Database {
  // The library's mark of an open file; a killed process leaves it behind.
  rmSync(`${file}.lock`, { recursive: true, force: true });
  const database = new sqlite.Database(file);
  try {
    database.exec('PRAGMA locking_mode = EXCLUSIVE');
    const mode = database.get('PRAGMA journal_mode = WAL') as SqlRow | null;
    if (mode?.journal_mode !== 'wal') {
      throw new DatabaseError('CannotOpen', 'The database can not keep a write-ahead log.');
    }
    database.exec('PRAGMA synchronous = FULL');
    database.exec('PRAGMA user_version');
    flushFolder(dirname(file));
    database.exec('PRAGMA foreign_keys = ON');
    return database;
  } catch (error) {
    database.close();
    throw error;
  }
}

function flushFolder(folder: string): void {
  if (process.platform === 'win32') {
    return;
  }
  const opened = openSync(folder, 'r');
  try {
    fsyncSync(opened);
  } finally {
    closeSync(opened);
  }
}

/** The library would cut an integer to 64 bits, and a text at its first zero character. */
function bindable(value: SqlValue): SqlValue {
  if (typeof value === 'bigint' && BigInt.asIntN(64, value) !== value) {
    throw new DatabaseError('OutOfRange', 'An integer does not fit into 64 bits.');
  }
  return typeof value === 'string' ? value.replaceAll('\0', '') : value;
}

function finalize(statement: Statement): void {
  try {
    statement.finalize();
  } catch {
    // Repeats the error of the last step, which was thrown already.
  }
}
