import type { DatabasesHost } from '#/platform/databases/databases_host';
import { appFolders, outsideAppFolders } from '#/platform/files/app_path';
import type { HostEnvironment, HostService } from '../services/host_service';
import { createAppPaths } from './app_paths';
import { KnownDatabases } from './databases/known_databases';
import { openPageDatabases } from './databases/page_databases';
import { SharedDatabases } from './databases/shared_databases';
import type { CallSql } from './databases/sql_functions';
import { SqlThread } from './databases/sql_thread';

/** The longest that the databases may be busy with one statement, in milliseconds. */
const statementLimitMs = 20_000;

export function createDatabasesService(
  environment: HostEnvironment,
  limitMs = statementLimitMs,
): HostService<DatabasesHost> {
  const { dataFolder, hold, log } = environment;
  const paths = createAppPaths(dataFolder);
  const thread = new SqlThread(log, limitMs);
  const call: CallSql = async (name, ...values) => {
    await hold.confirm();
    return thread.call(name, ...values);
  };
  const databases = new SharedDatabases(call);
  const known = new KnownDatabases(environment);
  void hold.lost.then(() => thread.close());

  // A damaged database is moved away, which must never happen to a wallet's file.
  const resolvePath = (path: string) => {
    if (!path.startsWith(`${appFolders.databases}/`)) {
      throw outsideAppFolders(path, 'it is not in the folder of the databases');
    }
    return paths.resolve(path);
  };
  return {
    connect: (session) => openPageDatabases(databases, resolvePath, session, known),
    close: () => thread.close(),
  };
}
