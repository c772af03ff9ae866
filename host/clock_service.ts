/*
 * Gives each connection a new empty object typed as `ClockHost`, whatever the environment.
 */
import type { ClockHost } from '#/platform/clock/clock_host';
import type { HostEnvironment, HostService } from './host_service';

export function createClockService(_environment: HostEnvironment): HostService<ClockHost> {
  return { connect: () => ({}) as ClockHost };
}
