import type { LinksHost } from '#/platform/links/links_host';
import type { HostEnvironment, HostService } from './host_service';

export function createLinksService(_environment: HostEnvironment): HostService<LinksHost> {
  return { connect: () => ({}) as LinksHost };
}
