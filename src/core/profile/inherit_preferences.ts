import type { StoredKey, storedKeys } from '../preferences/stored_keys';
import { ProfileId } from './profile_id';
import type { ProfilePreferences } from './profile_preferences';

type ProfileKey = (typeof storedKeys)['profile'][number];

/** Copies what the keys begin with to another profile. */
export async function inheritPreferences(
  owner: ProfilePreferences,
  profile: ProfilePreferences,
  beginnings: readonly ProfileKey[],
): Promise<void> {
  const isInherited = (key: string): key is StoredKey =>
    beginnings.some((beginning) => key.startsWith(beginning));
  for (const key of [...owner.getKeys()].filter(isInherited)) {
    const list = owner.getStringList(key);
    await (list ? profile.setStringList(key, list) : profile.setString(key, owner.getString(key) ?? ''));
  }
}

/** What a profile keeps of the nodes that its wallets use. */
export const nodeKeys = ['selected_node', 'custom_nodes'] as const;

/**
 * For decoys from a time when all profiles had the same nodes. They go on with those, or a decoy of somebody with a node of
 * his own would turn to public ones. Tells whether there were any.
 */
export async function keepNodesOfOldDecoys(preferences: ProfilePreferences): Promise<boolean> {
  const real = preferences.view(ProfileId.real);
  const decoys = preferences.decoys.map((id) => preferences.view(id));
  const old = decoys.filter((decoy) => !decoy.getBool('has_own_nodes_v1'));
  for (const decoy of old) {
    await inheritPreferences(real, decoy, nodeKeys);
    await decoy.setBool('has_own_nodes_v1', true);
  }
  return old.length > 0;
}
