/*
 * Makes a service that answers each connection with a new object typed as `EnginesHost`.
 */
import type { EnginesHost } from '#/platform/engines/engines_host';
import type { HostEnvironment, HostService } from './host_service';

export function createEnginesService(_environment: HostEnvironment): HostService<EnginesHost> {
  return { connect: () => ({}) as EnginesHost };
}
