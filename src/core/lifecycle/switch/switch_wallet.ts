/*
 * Decides whether a switch may go ahead and hands it to replaceOpenWallet if so. All refusals here
 * come before the open wallet is touched, so it stays as it was. The lock token is compared once
 * here and then passed on, so that a later lock can still end the opening.
 */
import { WalletMessages } from '#/l10n/wallet_messages';
import { ok, type Result } from '../../error/result';
import { AppLogger } from '../../utils/logger';
import { EngineStoppedSyncStatus } from '../../wallet/sync_status';
import type { EngineLoan } from '../lend/engine_loan';
import { replaceOpenWallet } from '../open/replace_open_wallet';
import { refuse, refuseWhileLent, stoppedByLock } from '../refusals';
import type { WalletServices } from '../wallet_services';

export interface SwitchRequest {
  readonly walletId: string;
  /** The session's lock generation when the switch was asked for. */
  readonly lockToken: number;
  /** The user asks: then the app must have been unlocked with its PIN. */
  readonly requirePin: boolean;
}

export async function switchWallet(
  services: WalletServices,
  loan: EngineLoan,
  { walletId, lockToken, requirePin }: SwitchRequest,
): Promise<Result<void>> {
  const { registry, session } = services;
  const operation = `switch to "${walletId}"`;
  const isOpen = session.walletId === walletId;
  // An open wallet counts as done even if its sync failed; one whose engine has stopped goes on
  // and is opened anew.
  if (isOpen && !(session.wallet?.currentSyncStatus instanceof EngineStoppedSyncStatus)) {
    return ok();
  }
  // Opening the current wallet anew needs no PIN, as it was open already.
  if (requirePin && !isOpen && session.unlockedWith !== 'pin') {
    AppLogger.i(`Onboarding: ${operation} refused — the app was not unlocked with its PIN.`);
    return refuse(WalletMessages.notOpened);
  }
  // A switch may have waited behind another one. A token of 3 against a generation of 4 ends it,
  // even if the app has been unlocked since.
  if (lockToken !== session.lockGeneration) {
    return stoppedByLock(operation);
  }
  if (session.isDeleting(walletId)) {
    AppLogger.i(`Onboarding: ${operation} refused — it is being deleted.`);
    return refuse(WalletMessages.beingDeleted);
  }
  if (loan.isActive) {
    return refuseWhileLent(operation);
  }
  const record = registry.byId(walletId);
  if (!record) {
    return refuse(WalletMessages.notSaved);
  }
  return replaceOpenWallet(services, record, lockToken);
}
