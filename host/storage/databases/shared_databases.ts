import {
  DatabaseError,
  type DatabaseLoss,
  type SqlRow,
  type SqlStatement,
  type SqlValue,
} from '#/platform/databases/databases';
import { Turns } from '#/toolkit/turns';
import type { OpenOutcome } from './opened_file';
import type { CallSql } from './sql_functions';

/** One connection a file, however many have it open. */
export class SharedDatabases {
  readonly #call: CallSql;
  readonly #isThere: FindDatabase;
  readonly #databases = new Map<string, SharedDatabase>();

  constructor(call: CallSql, isThere: FindDatabase) {
    this.#call = call;
    this.#isThere = isThere;
  }

  at(file: string): SharedDatabase {
    const database = this.#databases.get(file) ?? new SharedDatabase(file, this.#call, this.#isThere);
    this.#databases.set(file, database);
    return database;
  }
}

/** Looks for the file without the databases' thread, which then starts only for what has something in it. */
type FindDatabase = (file: string) => Promise<boolean>;

/** Runs statements, freely or inside a transaction. */
export interface SqlRunner {
  query(sql: string, values: readonly SqlValue[]): Promise<SqlRow[]>;
  execute(sql: string, values: readonly SqlValue[]): Promise<number>;
}

export interface OpenTransaction extends SqlRunner {
  /** Ends it in any case; rejects when it was to be committed and is not. */
  end(commit: boolean): Promise<void>;
}

/** Everything that is done with one file takes its turn; a transaction keeps the turn until it ends. */
export class SharedDatabase implements SqlRunner {
  readonly #file: string;
  readonly #call: CallSql;
  readonly #isThere: FindDatabase;
  readonly #turns = new Turns();
  #users = 0;
  /** Found when it was opened again in between. */
  #untoldLoss: DatabaseLoss | null = null;

  constructor(file: string, call: CallSql, isThere: FindDatabase) {
    this.#file = file;
    this.#call = call;
    this.#isThere = isThere;
  }

  open(): Promise<OpenOutcome> {
    return this.#turns.take(async () => {
      const { isNew, loss } = await this.#call('open', this.#file);
      this.#users += 1;
      const untold = this.#untoldLoss;
      this.#untoldLoss = null;
      return { isNew, loss: loss ?? untold };
    });
  }

  exists(): Promise<boolean> {
    return this.#turns.take(() => this.#isThere(this.#file));
  }

  close(): Promise<void> {
    return this.#turns.take(async () => {
      this.#users -= 1;
      if (this.#users === 0) {
        await this.#call('close', this.#file);
      }
    });
  }

  remove(): Promise<void> {
    return this.#turns.take(async () => {
      if (this.#users > 0) {
        throw new DatabaseError('Open', 'An open database can not be deleted.');
      }
      await this.#call('remove', this.#file);
    });
  }

  query(sql: string, values: readonly SqlValue[]): Promise<SqlRow[]> {
    return this.#turns.take(() => this.#keepOpen(() => this.#call('query', this.#file, sql, values)));
  }

  execute(sql: string, values: readonly SqlValue[]): Promise<number> {
    return this.#turns.take(() => this.#keepOpen(() => this.#call('execute', this.#file, sql, values)));
  }

  batch(statements: readonly SqlStatement[]): Promise<void> {
    return this.#turns.take(() => this.#keepOpen(() => this.#call('batch', this.#file, statements)));
  }

  begin(): Promise<OpenTransaction> {
    return new Promise((resolve, reject) => {
      const turn = this.#turns.take(async () => {
        await this.#keepOpen(() => this.#call('begin', this.#file));
        await new Promise<void>((release) => resolve(this.#transaction(release)));
      });
      turn.catch(reject);
    });
  }

  /** When the thread of the databases ended, the next one finds them closed and has done nothing yet. */
  async #keepOpen<T>(run: () => Promise<T>): Promise<T> {
    try {
      return await run();
    } catch (error) {
      if (this.#users === 0 || !(error instanceof DatabaseError && error.code === 'Closed')) {
        throw error;
      }
    }
    const { loss } = await this.#call('open', this.#file);
    this.#untoldLoss ??= loss;
    return run();
  }

  #transaction(release: () => void): OpenTransaction {
    let open = true;
    const use = <T>(run: () => Promise<T>): Promise<T> =>
      open ? run() : Promise.reject(new DatabaseError('TransactionEnded', 'The transaction has ended.'));
    return {
      query: (sql, values) => use(() => this.#call('query', this.#file, sql, values)),
      execute: (sql, values) => use(() => this.#call('execute', this.#file, sql, values)),
      end: (commit) =>
        use(() => {
          open = false;
          return this.#call(commit ? 'commit' : 'rollBack', this.#file).finally(release);
        }),
    };
  }
}
