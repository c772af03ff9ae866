/*
 * Runs the region check on a new `StoreRegion` and turns its failure into a warning in the log.
 */
import type { AppPreferences } from '#/core/preferences/stored_keys';
import { AppLogger } from '#/core/utils/logger';
import { StoreRegion } from './store_region';

/** Never rejects. */
export async function loadRegionPolicy(preferences: AppPreferences): Promise<void> {
  try {
    // Awaited here, since a promise returned as it is would reject outside this `try`.
    await new StoreRegion(preferences).load();
  } catch (error) {
    AppLogger.w(`Region check failed, exchange features unchanged: ${error}`);
  }
}
