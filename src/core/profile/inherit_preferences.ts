import { settingKeys } from '../preferences/settings';
import { type StoredKey, storedKeys } from '../preferences/stored_keys';
import { ProfileId } from './profile_id';
import type { ProfilePreferences } from './profile_preferences';

type ProfileKey = (typeof storedKeys)['coin' | 'profile'][number];

/** Copies what the keys begin with to another profile: lists, texts and switches. */
export async function inheritPreferences(
  owner: ProfilePreferences,
  profile: ProfilePreferences,
  beginnings: readonly ProfileKey[],
): Promise<void> {
  const isInherited = (key: string): key is StoredKey =>
    beginnings.some((beginning) => key.startsWith(beginning));
  for (const key of [...owner.getKeys()].filter(isInherited)) {
    const list = owner.getStringList(key);
    const text = owner.getString(key);
    if (list !== null) {
      await profile.setStringList(key, list);
    } else if (text !== null) {
      await profile.setString(key, text);
    } else {
      await profile.setBool(key, owner.getBool(key) ?? false);
    }
  }
}

/** What was the device's once, by the preference which says that a profile has its own. */
const onceShared = {
  has_own_nodes_v1: ['selected_node', 'custom_nodes'],
  has_own_filters_v1: [...storedKeys.coin, ...settingKeys('profile')],
} as const;

export const onceSharedKeys = Object.values(onceShared).flat();

/**
 * For decoys from a time when all profiles had the same. They go on with that, or a decoy of somebody with a node of his own
 * would turn to public ones. Tells whether there were any.
 */
export async function keepWhatOldDecoysShared(preferences: ProfilePreferences): Promise<boolean> {
  const real = preferences.view(ProfileId.real);
  let wereThere = false;
  for (const decoy of preferences.decoys.map((id) => preferences.view(id))) {
    for (const hasOwn of ['has_own_nodes_v1', 'has_own_filters_v1'] as const) {
      if (!decoy.getBool(hasOwn)) {
        await inheritPreferences(real, decoy, onceShared[hasOwn]);
        await decoy.setBool(hasOwn, true);
        wereThere = true;
      }
    }
  }
  return wereThere;
}
