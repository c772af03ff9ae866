/*
 * Stores path, password and coin under the wallet's id, one after the other; if one write fails,
 * the later ones are not tried.
 */
import type { WalletLocation } from '#/core/wallet/lifecycle_wallet';
import type { WalletServices } from './wallet_services';

/** Keeps what opens the wallet again. */
export async function saveWalletLocation(
  { storage }: Pick<WalletServices, 'storage'>,
  walletId: string,
  { coin, path, password }: WalletLocation,
): Promise<void> {
  await storage.saveWalletFilePath(walletId, path);
  await storage.saveWalletPassword(walletId, password);
  await storage.saveWalletCoin(walletId, coin);
}
