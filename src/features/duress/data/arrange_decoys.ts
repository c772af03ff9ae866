/*
 * Sorts the decoys of one profile by the place that a wallet with the same coin and name has in
 * the owner's list, then adds them to the registry again in that order.
 */
import type { ProfileId } from '#/core/profile/profile_id';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { ProfileStores } from './profile_stores';
import { tryDuressStep } from './try_duress_step';

/** Gives decoys the order of their owner's wallets, which the lock screen has shown. Others come last. Never fails. */
export async function arrangeDecoys(
  stores: ProfileStores,
  ownerId: ProfileId,
  decoyId: ProfileId,
): Promise<void> {
  const wallets = stores.registry(ownerId).all;
  const placeOf = ({ coin, displayName }: WalletRecord) => {
    const place = wallets.findIndex((wallet) => wallet.coin === coin && wallet.displayName === displayName);
    // Without a match the place is one past the end. With owner wallets A, B and decoys X, B, A
    // the places are 2, 1, 0, which gives A, B, X. The sort is stable, so unmatched decoys keep
    // their order among themselves.
    return place < 0 ? wallets.length : place;
  };
  const arranged = stores.registry(decoyId).all.toSorted((a, b) => placeOf(a) - placeOf(b));
  await tryDuressStep('the decoys were not arranged', async () => {
    for (const { id } of arranged) {
      const registry = stores.registry(decoyId);
      // Reads the record afresh, so a decoy that was removed in the meantime isn't added back, and
      // newer values aren't overwritten by the sorted copy.
      const decoy = registry.byId(id);
      if (decoy) {
        await registry.add(decoy);
      }
    }
  });
}
