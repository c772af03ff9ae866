import { PlatformChannelBackupGenerationStore } from '#/core/backup/transport/platform_channel_backup_generation_store';
import { HostChannels } from '#/platform/channels/host_channels';
import { createServiceTable } from '../services/service_table';
import { type LocalHost, startLocalHost } from './local_host';

export interface CloudPhone {
  readonly host: LocalHost;
  readonly channels: HostChannels;
  /** The account as the app reaches it. */
  readonly store: PlatformChannelBackupGenerationStore;
}

/** A host with data of its own over a cloud folder that others may share. */
export async function startCloudPhone(folder: string, password = 'correct horse'): Promise<CloudPhone> {
  const host = await startLocalHost((environment) =>
    createServiceTable({ ...environment, cloud: { folder, password } }),
  );
  const channels = new HostChannels(await host.connect());
  return { host, channels, store: new PlatformChannelBackupGenerationStore('folder', channels, 'client') };
}
