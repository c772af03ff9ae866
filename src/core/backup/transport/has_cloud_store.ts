import { type Channels, MissingChannelError } from '#/platform/channels/channels';
import { cloudStoreChannel } from './platform_channel_backup_generation_store';

/** Whether this device has a cloud at all. Its account may still be out of reach: that takes longer to learn. */
export async function hasCloudStore(channels: Channels): Promise<boolean> {
  try {
    return (await channels.channel(cloudStoreChannel).invoke('isThere')) === true;
  } catch (error) {
    if (error instanceof MissingChannelError) {
      return false;
    }
    throw error;
  }
}
