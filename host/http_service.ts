import type { HttpHost } from '#/platform/http/http_host';
import type { HostEnvironment, HostService } from './host_service';

export function createHttpService(_environment: HostEnvironment): HostService<HttpHost> {
  return { connect: () => ({}) as HttpHost };
}
