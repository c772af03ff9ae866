import type { AppPreferences } from '../preferences/stored_keys';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';

/** Stores that begin anew when they are lost or damaged. */
export type LostStore = 'contacts' | 'database' | 'preferences';

export const lostStoresKey = 'lost_stores_v1';

/**
 * The backup brings back what was in there, instead of deleting it on all devices. It may be a while until it looks: so a
 * store waits for this before it begins anew, or nobody would know after a crash. Never fails. One that is new to the
 * device notes the same, because it can't tell.
 */
export async function noteLostStore(preferences: AppPreferences, store: LostStore): Promise<void> {
  const noted = preferences.getStringList(lostStoresKey) ?? [];
  if (noted.includes(store)) {
    return;
  }
  try {
    await preferences.setStringList(lostStoresKey, [...noted, store]);
  } catch (error) {
    // It counts until the app ends, and is stored with the next preference.
    AppLogger.w(`Storage: the loss of "${store}" could not be noted (${errorType(error)}).`);
  }
}
