import type { ConnectivityHost } from '#/platform/connectivity/connectivity_host';
import type { HostEnvironment, HostService } from './host_service';

export function createConnectivityService(_environment: HostEnvironment): HostService<ConnectivityHost> {
  return { connect: () => ({}) as ConnectivityHost };
}
