import type { DatabasesHost } from '#/platform/databases/databases_host';
import type { HostEnvironment, HostService } from '../services/host_service';
import { createAppPaths } from './app_paths';
import { openPageDatabases } from './databases/page_databases';
import { SharedDatabases } from './databases/shared_databases';
import { SqlThread } from './databases/sql_thread';

export function createDatabasesService({ dataFolder, log }: HostEnvironment): HostService<DatabasesHost> {
  const paths = createAppPaths(dataFolder);
  const thread = new SqlThread(log);
  const databases = new SharedDatabases(thread.call);
  return {
    connect: (session) => openPageDatabases(databases, paths.resolve, session),
    close: () => thread.close(),
  };
}
