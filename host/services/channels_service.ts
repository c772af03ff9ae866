/*
 * Joins each page to a set of named channels. A page's call is looked up by channel name and
 * answered by `answerCall`; in the other direction a channel's `call` leaves as the session event
 * `channels.call`, marked with the channel's name. The channels are made once for the service and
 * shared by its pages, while the methods come from a `connect` for each page.
 */
import { answerCall } from '#/platform/channels/channel_methods';
import type { ChannelsHost } from '#/platform/channels/channels_host';
import { createBackupFileChannel } from './channels/backup_file_channel';
import { createCloudStoreChannel } from './channels/cloud_store_channel';
import { hapticsChannel } from './channels/haptics_channel';
import type { HostChannel } from './channels/host_channel';
import { createSensitiveCaptureChannel } from './channels/sensitive_capture_channel';
import type { HostEnvironment, HostService } from './host_service';

/** Whatever is not in this table has no handler on a computer. */
const hostChannels = (environment: HostEnvironment): readonly HostChannel[] => [
  createSensitiveCaptureChannel(environment),
  hapticsChannel,
  createBackupFileChannel(),
  ...(environment.cloud ? [createCloudStoreChannel(environment.cloud, environment)] : []),
];

export function createChannelsService(
  environment: HostEnvironment,
  channels = hostChannels(environment),
): HostService<ChannelsHost> {
  return {
    connect(session) {
      // Built anew for each page, because `call` has to reach this page's session. Names must
      // differ: of two equal ones the map keeps the later.
      const table = new Map(
        channels.map((channel) => [
          channel.name,
          channel.connect({
            call: (method, value) => session.emit('channels.call', channel.name, method, value),
          }),
        ]),
      );
      // For an unknown channel the lookup gives undefined, which is passed on so that `answerCall`
      // can report it.
      return { invoke: (name, method, value) => answerCall(name, table.get(name), method, value) };
    },
    async close() {
      // Channels without a `close` count as done. The others close side by side, and one that
      // fails makes the whole close reject.
      await Promise.all(channels.map((channel) => channel.close?.()));
    },
  };
}
