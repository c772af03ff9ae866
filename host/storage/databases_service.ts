import { statSync } from 'node:fs';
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
  // A folder that is out of reach for a moment would look as if nothing were in it.
  const isThere = async (file: string) => {
    await hold.confirm();
    return statSync(file, { throwIfNoEntry: false }) !== undefined;
  };
  const databases = new SharedDatabases(call, isThere);
  const known = new KnownDatabases(environment);
  void hold.lost.then(() => thread.close());

  // A damaged database is moved away, which must never happen to the file that has a wallet's keys.
  const resolvePath = (path: string) => {
    if (!path.startsWith(`${appFolders.databases}/`) && !path.endsWith('.sqlite')) {
      throw outsideAppFolders(path, 'it is neither in the folder of the databases nor named ".sqlite"');
    }
    return paths.resolve(path);
  };
  // A wallet's own one is deleted with the wallet's files, and nobody misses it.
  const names = {
    add: async (path: string) => path.startsWith(`${appFolders.databases}/`) && known.add(path),
    remove: (path: string) => known.remove(path),
  };
  return {
    connect: (session) => openPageDatabases(databases, resolvePath, session, names),
    close: () => thread.close(),
  };
}
