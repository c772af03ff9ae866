import type { SqlRow, SqlStatement, SqlValue } from './databases';

export interface DatabasesHost {
  /** Answers a handle that later calls name. */
  open(path: string): Promise<number>;
  query(handle: number, sql: string, values: readonly SqlValue[]): Promise<SqlRow[]>;
  execute(handle: number, sql: string, values: readonly SqlValue[]): Promise<number>;
  batch(handle: number, statements: readonly SqlStatement[]): Promise<void>;
  close(handle: number): Promise<void>;
  delete(path: string): Promise<void>;
}
