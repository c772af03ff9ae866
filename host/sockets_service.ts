import type { SocketsHost } from '#/platform/sockets/sockets_host';
import type { HostEnvironment, HostService } from './host_service';

export function createSocketsService(_environment: HostEnvironment): HostService<SocketsHost> {
  return { connect: () => ({}) as SocketsHost };
}
