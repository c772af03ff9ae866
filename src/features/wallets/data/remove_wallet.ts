/*
 * Deletes a wallet step by step: its session, files, credentials, record and remaining data. Once
 * no wallet is left, it also takes the app back to its state before the first one. An error stops
 * the sequence and becomes a refusal.
 */
import { ok, type Result } from '#/core/error/result';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { deleteWalletFiles } from '#/core/wallet_files/delete_wallet_files';
import { closeActiveSession } from './close_active_session';
import type { OnboardingServices } from './onboarding_services';
import { refuse } from './refusals';

/** Removes a wallet and all that the app stored for it. What was done before a failure stays done. */
export async function removeWallet(services: OnboardingServices, walletId: string): Promise<Result<void>> {
  const { activeWallet, files, purger, registry, session, storage } = services;
  try {
    if (session.walletId === walletId) {
      await closeActiveSession(services, { forSwitch: true });
      await activeWallet.clear();
    }
    // Also when another wallet is open: one closed shortly before may still be using its files.
    await session.pendingCloses;
    await deleteWalletFiles(files, defaultWalletFilePath(files, walletId));
    await storage.deleteWalletCredentials(walletId);
    await registry.remove(walletId);
    await purger.purge(walletId);
    // A decoy profile that becomes empty leaves the app PIN alone.
    if (!registry.mayHaveWallets && !services.isDecoyProfile()) {
      await returnToFirstRun(services);
    }
    AppLogger.i(`Onboarding: deleted wallet "${walletId}".`);
    return ok();
  } catch (error) {
    AppLogger.e(`Onboarding: deleting "${walletId}" failed`, error);
    return refuse(`Failed to delete wallet: ${error}`);
  }
}

/** Without a wallet the app has no PIN either. */
async function returnToFirstRun({ deleteAllDecoys, session, storage }: OnboardingServices): Promise<void> {
  // An error here is only logged, so that leftover decoys don't keep the PIN from being removed.
  try {
    await deleteAllDecoys();
  } catch (error) {
    AppLogger.w(`Onboarding: clean-up after the last wallet did not finish (${errorType(error)}).`);
  }
  await storage.deleteWalletCredentials('primary');
  // Follows the deletion, so that the session doesn't report the PIN gone while it is still
  // stored.
  session.recordPinCleared();
  AppLogger.i('Onboarding: the last wallet has gone, and the app PIN with it.');
}
