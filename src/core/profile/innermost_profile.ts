import { ProfileId } from './profile_id';
import type { ProfileIndexStore } from './profile_index_store';
import type { ProfilePreferences } from './profile_preferences';

/** The only profile without decoys of its own: it has nothing to hide. */
export async function innermostProfile(
  indexStore: Pick<ProfileIndexStore, 'read'>,
  { decoys }: Pick<ProfilePreferences, 'decoys'>,
): Promise<ProfileId> {
  const index = await indexStore.read();
  // One that is just being made has no place in the index yet.
  const newest = decoys.find((id) => !index.exists(id));
  return newest ?? index.descendantsOf(ProfileId.real).at(-1) ?? ProfileId.real;
}
