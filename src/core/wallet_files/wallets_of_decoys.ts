import type { Preferences } from '#/platform/preferences/preferences';
import type { ProfileId } from '../profile/profile_id';
import { readStoredRecords } from '../registry/read_stored_records';

const decoyListKey = /^profile\.([^.]+)\.wallet_registry_v1$/;

/** All wallets that decoy profiles list, by their ids, each with its profile. Takes the preferences of the device. */
export function walletsOfDecoys(preferences: Preferences): ReadonlyMap<string, ProfileId> {
  const profiles = new Map<string, ProfileId>();
  for (const key of preferences.getKeys()) {
    const profileId = decoyListKey.exec(key)?.[1];
    if (profileId) {
      for (const { id } of readStoredRecords(preferences.getString(key) || '[]').records) {
        profiles.set(id, profileId);
      }
    }
  }
  return profiles;
}
