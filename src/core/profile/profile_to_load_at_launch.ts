import { delay } from '#/toolkit/timers';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { ProfileId } from './profile_id';
import type { ProfileIndexStore } from './profile_index_store';

const tries = 4;
const retryAfter = 150;

/** The profile that the last PIN opened. The real one when that can't be read or no PIN was entered yet. */
export async function profileToLoadAtLaunch(indexStore: Pick<ProfileIndexStore, 'read'>): Promise<ProfileId> {
  for (let attempt = 1; attempt <= tries; attempt += 1) {
    if (attempt > 1) {
      await delay(retryAfter);
    }
    try {
      const { lastPinSlot, slots } = await indexStore.read();
      return slots[lastPinSlot] ?? ProfileId.real;
    } catch (error) {
      AppLogger.w(`Profile: last side could not be read (${errorType(error)}).`);
    }
  }
  return ProfileId.real;
}
