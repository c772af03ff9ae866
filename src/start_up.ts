import { Env } from './config/env';
import { loadRegionPolicy } from './config/load_region_policy';
import { preferencesToken } from './core/profile/profile_preferences';
import { AppLogger } from './core/utils/logger';
import { init } from './injection_container';
import type { Device } from './platform/device';
import { sl } from './toolkit/locator';

/** Everything that has to be there before the root view. Answers what is to be done after the first screen. */
export async function startUp(device: Device): Promise<() => Promise<void>> {
  AppLogger.init();
  try {
    await Env.load(() => device.appSettings.readEnv());
  } catch (error) {
    AppLogger.w(`Could not load .env — copy .env.example to .env. (${error})`);
  }
  await device.screen.lockPortrait();
  await device.screen.drawEdgeToEdge();
  const finish = await init(device);
  await loadRegionPolicy(sl.get(preferencesToken));
  return finish;
}
