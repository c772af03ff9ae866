import type { DatabaseLoss, SqlRow, SqlStatement, SqlValue } from './databases';

export interface OpenedDatabase {
  readonly number: number;
  readonly loss: DatabaseLoss | null;
}

/** A number names an open database or an open transaction. What a page leaves open is closed when it ends. */
export interface DatabasesHost {
  open(path: string): Promise<OpenedDatabase>;
  exists(path: string): Promise<boolean>;
  query(databaseOrTransaction: number, sql: string, values: readonly SqlValue[]): Promise<SqlRow[]>;
  execute(databaseOrTransaction: number, sql: string, values: readonly SqlValue[]): Promise<number>;
  batch(database: number, statements: readonly SqlStatement[]): Promise<void>;
  /** Resolves when it is this transaction's turn; everyone else then waits until `end`. */
  begin(database: number): Promise<number>;
  end(transaction: number, commit: boolean): Promise<void>;
  close(database: number): Promise<void>;
  delete(path: string): Promise<void>;
}
