export type SqlValue = null | number | bigint | string | Uint8Array;
/** Column name to value. An integer beyond 2^53 arrives as `bigint`, every other one as `number`. */
export type SqlRow = Readonly<Record<string, SqlValue>>;

export interface SqlStatement {
  readonly sql: string;
  /** One for each "?". A text is kept without its zero characters. */
  readonly values?: readonly SqlValue[];
}

export interface SqlExecutor {
  query(sql: string, values?: readonly SqlValue[]): Promise<SqlRow[]>;
  /** Answers the number of rows changed. */
  execute(sql: string, values?: readonly SqlValue[]): Promise<number>;
  getUserVersion(): Promise<number>;
}

export interface SqlTransaction extends SqlExecutor {
  /** Takes effect with the transaction, so a schema and its version never part. */
  setUserVersion(version: number): Promise<void>;
}

/** "missing": the folder of all databases was gone. */
export type DatabaseLoss = 'damaged' | 'missing';

export interface Database extends SqlExecutor {
  /**
   * Why it begins empty although the app kept something there. Only the `open` that began it anew says so; a damaged
   * file was set aside before. Null in every other case.
   */
  readonly loss: DatabaseLoss | null;
  /** All statements in one exclusive transaction: either every one took effect or none. */
  batch(statements: readonly SqlStatement[]): Promise<void>;
  /**
   * Runs `body` inside one exclusive transaction; other callers of this database wait until it ends.
   * Use only the executor given: the database itself would wait for the transaction for ever.
   */
  transaction<T>(body: (transaction: SqlTransaction) => Promise<T>): Promise<T>;
  /** Waits for what was asked before. */
  close(): Promise<void>;
}

export interface Databases {
  /** Opens or creates the file at one of the app's own paths. Foreign keys are on. */
  open(path: string): Promise<Database>;
  /** Without opening it, so it says nothing of what state it is in. False only for "not found"; other trouble is an error. */
  exists(path: string): Promise<boolean>;
  /**
   * Deletes a closed database with its side files, those set aside too. Deleting what is not there is no error;
   * anything else than a database is refused.
   */
  delete(path: string): Promise<void>;
}

export class DatabaseError extends Error {
  override readonly name = 'DatabaseError';

  /**
   * `code` is a fixed word such as "Constraint", "Damaged" or "Full". The message names the fault and may
   * quote the statement, never a bound value.
   */
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}
