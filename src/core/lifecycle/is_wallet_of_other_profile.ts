import { readWalletOwner } from '../wallet_files/wallet_owners';
import type { WalletServices } from './wallet_services';

/**
 * Ids are made of the time. After the clock was set back, a new one can be that of a wallet which the loaded profile
 * doesn't list, and whose files would be replaced.
 */
export async function isWalletOfOtherProfile(
  { profileId, storage }: Pick<WalletServices, 'profileId' | 'storage'>,
  walletId: string,
): Promise<boolean> {
  const isWhole = (await storage.readWalletPassword(walletId)) !== null;
  return isWhole && (await readWalletOwner(storage, walletId)) !== profileId();
}
