import { openPageDatabases } from '../../../host/storage/databases/page_databases';
import { SharedDatabases } from '../../../host/storage/databases/shared_databases';
import { SqlConnection } from '../../../host/storage/databases/sql_connection';
import { type CallSql, createSqlFunctions } from '../../../host/storage/databases/sql_functions';
import type { Database, DatabaseLoss } from './databases';
import { HostDatabases } from './host_databases';

/** The host's own SQLite in memory, in this thread. A database keeps its content when it is closed. */
export class FakeDatabases extends HostDatabases {
  /** While set, every `open` fails with it. */
  openError: Error | null = null;
  /** By path: what the next `open` finds lost. It begins the database anew and says so. */
  readonly losses: Map<string, DatabaseLoss>;

  constructor() {
    const losses = new Map<string, DatabaseLoss>();
    const connections = new Map<string, SqlConnection>();
    const remove = (path: string) => {
      connections.get(path)?.close();
      connections.delete(path);
    };
    const functions = createSqlFunctions({
      open(path) {
        const loss = losses.get(path) ?? null;
        if (loss) {
          losses.delete(path);
          remove(path);
        }
        const isNew = !connections.has(path);
        const connection = connections.get(path) ?? SqlConnection.openInMemory();
        connections.set(path, connection);
        return { connection, isNew, loss };
      },
      close() {},
      remove,
    });
    const call: CallSql = async (name, ...values) =>
      (functions[name] as (...values: unknown[]) => never)(...values);
    const databases = new SharedDatabases(call, async (path) => connections.has(path));
    super(openPageDatabases(databases, (path) => path, { onEnd() {} }));
    this.losses = losses;
  }

  override async open(path: string): Promise<Database> {
    if (this.openError) {
      throw this.openError;
    }
    return super.open(path);
  }
}
