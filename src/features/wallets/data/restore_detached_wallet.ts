/*
 * Restores a wallet from a backup with the offline factory, checks its address, saves and
 * registers it, and closes it without making it the session's wallet. The inner `restore` does the
 * work and shares the `wallet` variable with the outer function, which closes it whatever the
 * outcome. Any outcome other than done then removes the record and the first PIN again.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { sameAddress } from '#/core/address/same_address';
import { EngineBusyException } from '#/core/error/exceptions';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { answerWithin } from '#/core/wallet/engine/answer_within';
import type { LifecycleWallet } from '#/core/wallet/lifecycle_wallet';
import { WalletMessages } from '#/l10n/wallet_messages';
import {
  DetachedRestoreAddressMismatch,
  DetachedRestoreDone,
  DetachedRestoreFailed,
  type DetachedRestoreOutcome,
  type DetachedRestoreRequest,
} from '../domain/detached_wallet_restorer';
import { engineLimitMs } from './engine_limit_ms';
import { FirstPin, type FirstPinServices } from './first_pin';
import { forgetFailedWallet } from './forget_failed_wallet';
import { prepareWalletLocation } from './prepare_wallet_location';
import type { WalletServices } from './wallet_services';

/** The registry decides in which profile the wallet will be. */
type DetachedRestoreServices = FirstPinServices &
  Pick<WalletServices, 'files' | 'offlineWalletFactory' | 'profileId' | 'secrets'>;

/** Restores a wallet of a backup and closes it again. Nothing of one that isn't registered stays. */
export async function restoreDetachedWallet(
  services: DetachedRestoreServices,
  request: DetachedRestoreRequest,
): Promise<DetachedRestoreOutcome> {
  const { coin, walletId } = request;
  const { registry, session } = services;
  // Must come before everything else. Preparing the location deletes the files at this id's path,
  // and the clean-up removes this id's record, so going on would destroy the wallet that is
  // already there.
  if (registry.byId(walletId)) {
    return new DetachedRestoreFailed({ reason: 'wallet id is taken' });
  }
  const firstPin = new FirstPin(services);
  let wallet: LifecycleWallet | null = null;
  let outcome: DetachedRestoreOutcome;
  try {
    outcome = await restore();
  } catch (error) {
    outcome = new DetachedRestoreFailed({ reason: reasonOf(error) });
    AppLogger.w(`Onboarding: detached ${coin.name} restore failed (${errorType(error)})`);
  }
  // Closed before the clean-up and before the answer, so that the caller gets the outcome once the
  // close has ended.
  await closeQuietly(wallet);
  // Covers an address mismatch as well as an error, since neither leaves a wallet to keep.
  if (!(outcome instanceof DetachedRestoreDone)) {
    await forgetFailedWallet(services, walletId, firstPin);
  }
  return outcome;

  async function restore(): Promise<DetachedRestoreOutcome> {
    const { derivation, expectedAddress, passphrase, restoreHeight, seedPhrase } = request;
    // Taken before the first wait, so that the PIN is recorded below against the lock state in
    // which the restore began.
    const { lockGeneration } = session;
    const location = await prepareWalletLocation(services, request);
    // Assigned to the outer variable, so that the wallet is closed even if the restore below
    // throws.
    wallet = await services.offlineWalletFactory(location);
    const restoring = wallet.restore({ seed: seedPhrase, passphrase, restoreHeight, derivation });
    await answerWithin(restoring, engineLimitMs);
    const address = await wallet.getAddress();
    // Checked before anything is saved: a wrong passphrase or derivation can give a valid wallet
    // with other addresses, and that one must not be registered under this backup.
    if (!sameAddress(coin, address, expectedAddress)) {
      AppLogger.w(
        `Onboarding: detached ${coin.name} restore derived a different address than the backup expects; wallet discarded.`,
      );
      return new DetachedRestoreAddressMismatch();
    }
    // Has a limit of its own, so restoring and storing may take up to three minutes each.
    await answerWithin(wallet.store(), engineLimitMs);
    const isFirst = await firstPin.store(request.pin);
    await services.storage.saveWalletPassword(walletId, location.password);
    // Only a PIN that this restore introduced is recorded as entered.
    if (isFirst) {
      session.recordPinEntered(lockGeneration);
    }
    // Comes last, so that the list gets the wallet only once its file and password are stored.
    await registry.add({
      id: walletId,
      coin,
      createdAt: request.createdAt,
      displayName: request.displayName,
      nameSetByUser: request.nameSetByUser,
      receiveAddress: address,
      restorePending: chainCapabilities[coin.name].restoreScans,
      hasPassphrase: passphrase !== '',
    });
    AppLogger.i(`Onboarding: restored ${coin.name} wallet "${walletId}" detached.`);
    return new DetachedRestoreDone({ walletId });
  }
}

/** An error's text could quote the phrase. */
function reasonOf(error: unknown): string {
  return error instanceof EngineBusyException
    ? WalletMessages.stillStopping
    : `Restore failed (${errorType(error)}).`;
}

/**
 * Does nothing if the factory never gave a wallet. An error is logged, not thrown, so that it
 * can't replace the outcome already reached.
 */
async function closeQuietly(wallet: LifecycleWallet | null): Promise<void> {
  try {
    await wallet?.close();
  } catch (error) {
    AppLogger.w(`Onboarding: detached wallet close failed (${errorType(error)})`);
  }
}
