import { WalletMessages } from '#/l10n/wallet_messages';
import { forgetGrants } from '../../dapps/dapp_permission_store';
import { ok, type Result } from '../../error/result';
import { ProfileId } from '../../profile/profile_id';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { defaultWalletFilePath } from '../../wallet_files/default_wallet_file_path';
import { deleteWalletFiles } from '../../wallet_files/delete_wallet_files';
import { walletFileExists } from '../../wallet_files/wallet_file_exists';
import { areWalletsLeft } from '../../wallet_files/wallet_traces';
import { closeActiveSession } from '../open/close_active_session';
import { refuse } from '../refusals';
import { sentenceFor } from '../sentence_for';
import type { WalletServices } from '../wallet_services';
import { forgetDeletion, noteDeletion } from './broken_deletions';

/** Removes a wallet and all that the app stored for it. What was done before a failure stays done. */
export async function removeWallet(services: WalletServices, walletId: string): Promise<Result<void>> {
  const { activeWallet, clearWebData, preferences, purger, registry, session } = services;
  try {
    if (session.walletId === walletId) {
      await closeActiveSession(services, { forSwitch: true });
      await activeWallet.clear();
    }
    await session.pendingCloses;
    await eraseUnlessIntact(services, walletId);
    // Sites know it by its address, which only the list has.
    await forgetGrants(preferences, registry.byId(walletId)?.receiveAddress ?? null);
    await registry.remove(walletId);
    const isLast = !registry.mayHaveWallets;
    if (isLast) {
      // Sites would know the next owner by their cookies.
      await clearWebData();
    }
    // At the end: with all else goes the note by which the next start ends what broke off.
    await purger.purge(walletId);
    if (isLast && ProfileId.isReal(services.profileId())) {
      await returnToFirstRun(services);
    }
    AppLogger.i(`Onboarding: deleted wallet "${walletId}".`);
    return ok();
  } catch (error) {
    AppLogger.e(`Onboarding: deleting "${walletId}" failed (${errorType(error)}).`);
    return refuse(sentenceFor(error, WalletMessages.notDeleted));
  }
}

/**
 * Fails only while the wallet can still be opened. Once its files have gone it is deleted, even if the device keeps its
 * password: in the list it would look like lost money.
 */
async function eraseUnlessIntact(services: WalletServices, walletId: string): Promise<void> {
  const { files, preferences, storage } = services;
  await noteDeletion(preferences, walletId);
  await deleteWalletFiles(files, defaultWalletFilePath(files, walletId));
  if (await walletFileExists(files, walletId)) {
    await forgetDeletion(preferences, walletId);
    throw new Error('its files could not be deleted');
  }
  try {
    await storage.deleteWalletCredentials(walletId);
  } catch (error) {
    AppLogger.w(`Onboarding: the password of deleted "${walletId}" stays (${errorType(error)}).`);
  }
}

/** Without a wallet the app has no PIN either, unless wallets are left that the list lacks. */
async function returnToFirstRun(services: WalletServices): Promise<void> {
  const { deleteAllDecoys, files, registry, session, storage } = services;
  try {
    await deleteAllDecoys();
  } catch (error) {
    AppLogger.w(`Onboarding: clean-up after the last wallet did not finish (${errorType(error)}).`);
  }
  if (await areWalletsLeft(storage, files)) {
    return;
  }
  await registry.forgetAside();
  await storage.deleteWalletCredentials('primary');
  session.recordPinCleared();
  AppLogger.i('Onboarding: the last wallet has gone, and the app PIN with it.');
}
