import type {
  Database,
  DatabaseLoss,
  Databases,
  SqlExecutor,
  SqlRow,
  SqlStatement,
  SqlTransaction,
  SqlValue,
} from './databases';
import type { DatabasesHost } from './databases_host';

export class HostDatabases implements Databases {
  readonly #host: DatabasesHost;

  constructor(host: DatabasesHost) {
    this.#host = host;
  }

  async open(path: string): Promise<Database> {
    const { number, loss } = await this.#host.open(path);
    return new HostDatabase(this.#host, number, loss);
  }

  exists(path: string): Promise<boolean> {
    return this.#host.exists(path);
  }

  delete(path: string): Promise<void> {
    return this.#host.delete(path);
  }
}

class HostExecutor implements SqlExecutor {
  constructor(
    protected readonly host: DatabasesHost,
    protected readonly number: number,
  ) {}

  query(sql: string, values: readonly SqlValue[] = []): Promise<SqlRow[]> {
    return this.host.query(this.number, sql, values);
  }

  execute(sql: string, values: readonly SqlValue[] = []): Promise<number> {
    return this.host.execute(this.number, sql, values);
  }

  async getUserVersion(): Promise<number> {
    const [row] = await this.query('PRAGMA user_version');
    return Number(row?.user_version);
  }
}

class HostDatabase extends HostExecutor implements Database {
  constructor(
    host: DatabasesHost,
    number: number,
    readonly loss: DatabaseLoss | null,
  ) {
    super(host, number);
  }

  batch(statements: readonly SqlStatement[]): Promise<void> {
    return this.host.batch(this.number, statements);
  }

  async transaction<T>(body: (transaction: SqlTransaction) => Promise<T>): Promise<T> {
    const number = await this.host.begin(this.number);
    let result: T;
    try {
      result = await body(new HostTransaction(this.host, number));
    } catch (error) {
      await this.host.end(number, false);
      throw error;
    }
    await this.host.end(number, true);
    return result;
  }

  close(): Promise<void> {
    return this.host.close(this.number);
  }
}

class HostTransaction extends HostExecutor implements SqlTransaction {
  async setUserVersion(version: number): Promise<void> {
    if (!Number.isInteger(version) || version < 0 || version > 0x7fffffff) {
      throw new RangeError(`A user version is a whole number of 31 bits, not ${version}.`);
    }
    // A pragma takes no bound values.
    await this.execute(`PRAGMA user_version = ${version}`);
  }
}
