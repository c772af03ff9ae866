import type { Preferences } from '#/platform/preferences/preferences';
import { ProfileKeyPolicy } from '../profile/profile_key_policy';
import { readStoredRecords } from '../registry/read_stored_records';

/** The ids of the wallets in all lists but that of the real profile. Takes the preferences of the device. */
export function walletsOfDecoys(preferences: Preferences): ReadonlySet<string> {
  const lists = [...preferences.getKeys()].filter(
    (key) => key.startsWith(ProfileKeyPolicy.decoyPrefix) && key.endsWith('.wallet_registry_v1'),
  );
  const records = lists.flatMap((key) => readStoredRecords(preferences.getString(key) || '[]').records);
  return new Set(records.map(({ id }) => id));
}
