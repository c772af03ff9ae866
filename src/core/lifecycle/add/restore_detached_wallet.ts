/*
 * Restores a wallet of a backup without making it the session's open one. `UnseenWallets` does the
 * engine work and calls back with the address; the callback then stores the PIN if there is none
 * and registers the wallet. An error on the way leads to the clean-up and is turned into an
 * outcome, so callers tell the cases apart by class instead of catching.
 */
import { WalletMessages } from '#/l10n/wallet_messages';
import { EngineBusyException } from '../../error/exceptions';
import { isDiskFull } from '../../error/is_disk_full';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { forgetFailedWallet } from '../open/forget_failed_wallet';
import { OtherWalletException } from '../unseen/other_wallet_exception';
import { recordOfRestored } from '../unseen/record_of_restored';
import { UnseenWallets } from '../unseen/unseen_wallets';
import type { WalletServices } from '../wallet_services';
import {
  DetachedRestoreAddressMismatch,
  DetachedRestoreDone,
  DetachedRestoreFailed,
  type DetachedRestoreOutcome,
  type DetachedRestoreRequest,
} from './detached_wallet_restorer';
import { FirstPin, type FirstPinServices } from './first_pin';

/** The registry decides in which profile the wallet will be. */
type DetachedRestoreServices = FirstPinServices &
  Pick<WalletServices, 'engineIdle' | 'files' | 'offlineWalletFactory' | 'profileId' | 'secrets'>;

/** Restores a wallet of a backup and closes it again. Nothing of one that failed stays. */
export async function restoreDetachedWallet(
  services: DetachedRestoreServices,
  request: DetachedRestoreRequest,
): Promise<DetachedRestoreOutcome> {
  const { coin, walletId } = request;
  const { profileId, registry, session } = services;
  // Refused before anything is written and outside the `try`, so the clean-up can't touch the
  // wallet that already has this id.
  if (registry.byId(walletId)) {
    return new DetachedRestoreFailed({ reason: 'wallet id is taken' });
  }
  // Taken before the first wait, so that the session can tell whether the app has locked since.
  const { lockGeneration } = session;
  const firstPin = new FirstPin(services);
  let isFirst = false;
  try {
    await new UnseenWallets({ ...services, logFailure }).restore(
      { ...request, seed: request.seedPhrase, profileId: profileId() },
      async (address) => {
        // The PIN first, because nothing would open a wallet without it.
        isFirst = await firstPin.store(request.pin);
        // Registered last: if this fails, `forgetFailedWallet` also gets `firstPin`, which knows
        // whether a PIN was stored on the way.
        await registry.add(recordOfRestored(request, walletId, address));
      },
    );
  } catch (error) {
    await forgetFailedWallet(services, walletId, firstPin);
    return outcomeOf(error, coin.name);
  }
  // Counts as entered only if this restore stored the PIN. With a PIN already there, `store` gave
  // false and the session stays as it was.
  if (isFirst) {
    session.recordPinEntered(lockGeneration);
  }
  AppLogger.i(`Onboarding: restored ${coin.name} wallet "${walletId}" detached.`);
  return new DetachedRestoreDone({ walletId });
}

function outcomeOf(error: unknown, coinName: string): DetachedRestoreOutcome {
  // Comes first because a phrase of another wallet is an answer about the backup, with an outcome
  // of its own, and not a failed restore.
  if (error instanceof OtherWalletException) {
    AppLogger.w(
      `Onboarding: detached ${coinName} restore derived a different address than the backup expects; wallet discarded.`,
    );
    return new DetachedRestoreAddressMismatch();
  }
  logFailure(`${coinName} restore failed`, error);
  if (error instanceof EngineBusyException) {
    return new DetachedRestoreFailed({ reason: WalletMessages.stillStopping });
  }
  // A full disk gets a message the user can act on; otherwise the reason names just the error's
  // type.
  return new DetachedRestoreFailed({
    reason: isDiskFull(error) ? WalletMessages.diskFull : `Restore failed (${errorType(error)}).`,
  });
}

/** An error's text could quote the phrase. */
function logFailure(failure: string, error: unknown): void {
  AppLogger.w(`Onboarding: detached ${failure} (${errorType(error)})`);
}
