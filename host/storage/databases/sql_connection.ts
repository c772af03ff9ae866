import sqlite, { type Database, type Statement } from 'node-sqlite3-wasm';
import { DatabaseError, type SqlRow, type SqlStatement, type SqlValue } from '#/platform/databases/databases';
import { checkStatement } from './check_statement';
import { openDatabaseFile } from './database_file';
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
      return new SqlConnection(openDatabaseFile(file));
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

  /** Reads all of it, a megabyte in a millisecond. Rows that break the rules of their table are no damage. */
  isWhole(): boolean {
    const [found] = this.query('PRAGMA quick_check(1)', []);
    return !String(found?.quick_check).startsWith('***');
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
