import { tryProfileStep } from './try_profile_step';

/** What visited websites and shown pictures left on the device. It tells about a profile, but has no owner. */
export interface WebData {
  clearCookies(): Promise<void>;
  clearSiteStorage(): Promise<void>;
  clearPageCache(): Promise<void>;
  /** Pictures loaded from the network: on the disk, in memory and on the screen. */
  clearImages(): Promise<void>;
}

/** Never fails: what can't be cleared is logged and left. */
export async function clearProfileWebData(webData: WebData): Promise<void> {
  await tryProfileStep('could not clear cookies', () => webData.clearCookies());
  await tryProfileStep('could not clear site storage', () => webData.clearSiteStorage());
  await tryProfileStep('could not clear page cache', () => webData.clearPageCache());
  await tryProfileStep('could not clear cached images', () => webData.clearImages());
}
