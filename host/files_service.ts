/*
 * Makes a service that answers each connection with a new object typed as `FilesHost`.
 */
import type { FilesHost } from '#/platform/files/files_host';
import type { HostEnvironment, HostService } from './host_service';

export function createFilesService(_environment: HostEnvironment): HostService<FilesHost> {
  return { connect: () => ({}) as FilesHost };
}
