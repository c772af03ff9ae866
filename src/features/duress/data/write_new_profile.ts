import { type StoredKey, storedKeys } from '#/core/preferences/stored_keys';
import type { ProfileId } from '#/core/profile/profile_id';
import type { ProfilePreferences } from '#/core/profile/profile_preferences';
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

const assetListKeys = ['enabled_asset_ids', 'disabled_asset_ids'] as const satisfies StoredKey[];

/** A new profile shows the assets that its owner is used to, and has nothing to migrate. */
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
  await copyAssets(stores.preferences(ownerId), profile);
}

async function copyAssets(owner: ProfilePreferences, profile: ProfilePreferences): Promise<void> {
  for (const key of assetListKeys) {
    const assetIds = owner.getStringList(key);
    if (assetIds) {
      await profile.setStringList(key, assetIds);
    }
  }
  for (const key of [...owner.getKeys()].filter(isTokenKey)) {
    const tokens = owner.getString(key);
    if (tokens !== null) {
      await profile.setString(key, tokens);
    }
  }
}

function isTokenKey(key: string): key is `user_tokens_${string}` {
  return key.startsWith('user_tokens_');
}
