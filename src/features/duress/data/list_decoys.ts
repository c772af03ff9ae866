import type { ProfileId } from '#/core/profile/profile_id';
import type { NewWalletRecord } from '#/core/registry/wallet_record';
import type { ProfileStores } from './profile_stores';
import { tryDuressStep } from './try_duress_step';

/** Adds new wallets to the profile's list: all of them or none. */
export async function listDecoys(
  stores: ProfileStores,
  profileId: ProfileId,
  records: readonly NewWalletRecord[],
): Promise<void> {
  try {
    for (const record of records) {
      await stores.registry(profileId).add(record);
    }
    await stores.hideAliasNames();
  } catch (error) {
    // A list shows what the disk has refused, and what is listed is never erased.
    for (const { id } of records) {
      await tryDuressStep('a wallet was not taken out of the list', () =>
        stores.registry(profileId).remove(id),
      );
    }
    throw error;
  }
}
