import { storedKeys } from '#/core/preferences/stored_keys';
import { inheritPreferences, onceSharedKeys } from '#/core/profile/inherit_preferences';
import type { ProfileId } from '#/core/profile/profile_id';
import type { NewWalletRecord } from '#/core/registry/wallet_record';
import { listDecoys } from './list_decoys';
import type { ProfileStores } from './profile_stores';

interface NewProfile {
  readonly profileId: ProfileId;
  /** From whom it is made. */
  readonly ownerId: ProfileId;
  readonly records: readonly NewWalletRecord[];
  /** The one that it opens first. Null: the first. */
  readonly activeWalletId: string | null;
}

/**
 * A new profile has the filters and nodes that its owner is used to, and nothing to migrate. It shows the assets of a new phone:
 * the owner's would tell a robber what the other wallets hold.
 */
export async function writeNewProfile(
  stores: ProfileStores,
  { activeWalletId, ownerId, profileId, records }: NewProfile,
): Promise<void> {
  await listDecoys(stores, profileId, records);
  const profile = stores.preferences(profileId);
  if (activeWalletId !== null) {
    await profile.setString('active_wallet_id', activeWalletId);
  }
  for (const key of storedKeys.bornMigrated) {
    await profile.setBool(key, true);
  }
  await inheritPreferences(stores.preferences(ownerId), profile, onceSharedKeys);
}
