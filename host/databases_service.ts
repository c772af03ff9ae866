import type { DatabasesHost } from '#/platform/databases/databases_host';
import type { HostEnvironment, HostService } from './host_service';

export function createDatabasesService(_environment: HostEnvironment): HostService<DatabasesHost> {
  return { connect: () => ({}) as DatabasesHost };
}
