/*
 * Gives each connection a new empty object typed as `ChannelsHost`, whatever the environment.
 */
import type { ChannelsHost } from '#/platform/channels/channels_host';
import type { HostEnvironment, HostService } from './host_service';

export function createChannelsService(_environment: HostEnvironment): HostService<ChannelsHost> {
  return { connect: () => ({}) as ChannelsHost };
}
