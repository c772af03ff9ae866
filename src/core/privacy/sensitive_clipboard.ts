import { ChannelError, MissingChannelError } from '#/platform/channels/channels';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';

/** The way to the clipboard for secrets: the device keeps them there no longer than need be. */
export const SensitiveClipboard = {
  /** Whether the text was copied. */
  async copy(text: string): Promise<boolean> {
    if (text === '') {
      return false;
    }
    const channel = sl.get(deviceToken).channels.channel('doz.iredarezavovi.ziv/sensitive_clipboard');
    try {
      return (await channel.invoke('copy', { text })) === true;
    } catch (error) {
      if (error instanceof ChannelError || error instanceof MissingChannelError) {
        return false;
      }
      throw error;
    }
  },
};
