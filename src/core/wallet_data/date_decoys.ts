import type { AppPreferences } from '../preferences/stored_keys';
import { WalletRegistry } from '../registry/wallet_registry';
import { snapshotKeys } from './snapshot_keys';

/**
 * Without a connection a wallet says from when its balance is. A decoy says the same as the wallet that it stands for, and
 * has the prices from then: who saw that one in use would know by a date from last year that this is another. One that may
 * have had money before it came here stays unknown until it has looked. So does one that was made later, by whoever is here:
 * a date from before would tell that there is another of its name.
 */
export async function dateDecoys(real: AppPreferences, decoy: AppPreferences): Promise<void> {
  const wallets = new WalletRegistry(real).all;
  const writes: Promise<void>[] = [];
  for (const { balanceAtomic, coin, createdAt, displayName, id } of new WalletRegistry(decoy).all) {
    const wallet = wallets.find((wallet) => wallet.coin === coin && wallet.displayName === displayName);
    const syncedAt = wallet ? real.getInt(`${snapshotKeys.syncedAt}${wallet.id}`) : null;
    const prices = wallet ? real.getString(`${snapshotKeys.prices}${wallet.id}`) : null;
    const own = decoy.getInt(`${snapshotKeys.syncedAt}${id}`);
    if (balanceAtomic !== null && syncedAt !== null && syncedAt > Math.max(own ?? 0, createdAt)) {
      writes.push(decoy.setInt(`${snapshotKeys.syncedAt}${id}`, syncedAt));
      if (prices !== null) {
        writes.push(decoy.setString(`${snapshotKeys.prices}${id}`, prices));
      }
    }
  }
  await Promise.all(writes);
}
