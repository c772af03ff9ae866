import { token } from '#/toolkit/locator';
import { tryProfileStep } from './try_profile_step';

/** What websites, shown pictures and copied texts left on the device. It tells about a profile, but has no owner. */
export interface WebData {
  /** Cookies, storage, cache and history. Pages that are open end with them. */
  clearSites(): Promise<void>;
  /** Pictures loaded from the network: on the disk, in memory and on the screen. */
  clearImages(): Promise<void>;
  /** Addresses, mostly. What others have copied stays. */
  clearCopied(): Promise<void>;
}

/** Never fails: what can't be cleared is logged and left. */
export async function clearProfileWebData(webData: WebData): Promise<void> {
  await tryProfileStep('could not clear cookies and site storage', () => webData.clearSites());
  await tryProfileStep('could not clear cached images', () => webData.clearImages());
  await tryProfileStep('could not clear the clipboard', () => webData.clearCopied());
}

/** Clears that of the device. */
export const clearWebDataToken = token<() => Promise<void>>('ClearWebData');
