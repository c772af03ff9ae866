import type { AppPreferences } from '../preferences/stored_keys';
import { snapshotKeys } from './snapshot_keys';

const doneKey = 'wallet_snapshot_zano_hf7_reset_v1';

/**
 * Once for each profile: forgets what Zano wallets showed before the chain was rolled back. True when there was
 * something.
 */
export async function dropPreRollbackSnapshots(
  preferences: AppPreferences,
  zanoWalletIds: readonly string[],
): Promise<boolean> {
  if (preferences.getBool(doneKey)) {
    return false;
  }
  const keys = Object.values(snapshotKeys)
    .flatMap((prefix) => zanoWalletIds.map((id) => `${prefix}${id}` as const))
    .filter((key) => preferences.containsKey(key));
  await Promise.all(keys.map((key) => preferences.remove(key)));
  await preferences.setBool(doneKey, true);
  return keys.length > 0;
}
