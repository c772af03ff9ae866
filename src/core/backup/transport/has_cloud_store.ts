import { type Channels, MissingChannelError } from '#/platform/channels/channels';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { cloudStoreChannel } from './cloud_store_channel';

/** Whether this device has a cloud at all. Its account may still be out of reach: that takes longer to learn. */
export async function hasCloudStore(channels: Channels): Promise<boolean> {
  try {
    return (await channels.channel(cloudStoreChannel).invoke('isThere')) === true;
  } catch (error) {
    if (!(error instanceof MissingChannelError)) {
      AppLogger.w(`CloudBackup: the device doesn't say whether it has a cloud (${errorType(error)}).`);
    }
    return false;
  }
}
