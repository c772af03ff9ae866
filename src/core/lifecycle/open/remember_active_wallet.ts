import type { ActiveWalletStore } from '../../registry/active_wallet_store';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';

/** The wallet is open, whether or not that can be stored: the next start opens the one before. */
export async function rememberActiveWallet(activeWallet: ActiveWalletStore, walletId: string): Promise<void> {
  if (activeWallet.activeWalletId === walletId) {
    return; // It may be so for this run only.
  }
  try {
    await activeWallet.write(walletId);
  } catch (error) {
    AppLogger.w(`Onboarding: "${walletId}" was not stored as the active wallet (${errorType(error)}).`);
  }
}
