import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';

/** Opens an address in another app. False when the device does not open it; `onError` hears when asking it failed. */
export async function openLink(url: string, onError: (error: unknown) => void): Promise<boolean> {
  try {
    return await sl.get(deviceToken).links.open(url);
  } catch (error) {
    onError(error);
    return false;
  }
}
