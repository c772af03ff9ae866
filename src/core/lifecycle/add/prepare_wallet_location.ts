import type { WalletLocation } from '../../wallet/lifecycle_wallet';
import { defaultWalletFilePath } from '../../wallet_files/default_wallet_file_path';
import { keepWalletOwner } from '../../wallet_files/wallet_owners';
import { isWalletOfOtherProfile } from '../is_wallet_of_other_profile';
import { eraseWallet } from '../remove/erase_wallet';
import type { WalletServices } from '../wallet_services';
import type { CreateWalletParams } from './create_wallet_params';

type WalletPlaces = Pick<WalletServices, 'files' | 'profileId' | 'secrets' | 'storage'>;

/**
 * Where a new wallet goes, with a password of its own. What an earlier try left there is deleted. The wallet counts once
 * its password is stored too: what an interrupted one leaves is nobody's.
 */
export async function prepareWalletLocation(
  { files, profileId, secrets, storage }: WalletPlaces,
  { coin, walletId }: Pick<CreateWalletParams, 'coin' | 'walletId'>,
): Promise<WalletLocation> {
  const path = defaultWalletFilePath(files, walletId);
  if (await isWalletOfOtherProfile({ profileId, storage }, walletId)) {
    throw new Error('the id of the new wallet is taken');
  }
  await eraseWallet({ files, storage }, walletId);
  await storage.saveWalletFilePath(walletId, path);
  await storage.saveWalletCoin(walletId, coin);
  await keepWalletOwner(storage, walletId, profileId());
  return { coin, path, password: secrets.walletPassword() };
}
