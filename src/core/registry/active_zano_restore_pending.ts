import { sl } from '#/toolkit/locator';
import { activeWalletStoreToken } from './active_wallet_store';
import { walletRegistryToken } from './wallet_registry';

/** Whether the active wallet is a Zano wallet whose restore has not ended: it begins again from the phrase. */
export function activeZanoRestorePending(): boolean {
  if (!sl.isRegistered(activeWalletStoreToken) || !sl.isRegistered(walletRegistryToken)) {
    return false;
  }
  const { activeWalletId } = sl.get(activeWalletStoreToken);
  const record = activeWalletId === null ? null : sl.get(walletRegistryToken).byId(activeWalletId);
  return record?.needsRecovery ?? false;
}
