import { delay } from '#/toolkit/timers';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import { ProfileId } from './profile_id';
import type { ProfileIndexStore } from './profile_index_store';

const tries = 4;
const retryAfter = 150;

/** The profile that the last PIN opened, or the real one when that can't be read. */
export async function profileToLoadAtLaunch(indexStore: Pick<ProfileIndexStore, 'read'>): Promise<ProfileId> {
  for (let attempt = 1; attempt <= tries; attempt += 1) {
    if (attempt > 1) {
      await delay(retryAfter);
    }
    try {
      return (await indexStore.read()).lastPinProfile;
    } catch (error) {
      AppLogger.w(`Profile: last side could not be read (${errorType(error)}).`);
    }
  }
  return ProfileId.real;
}
