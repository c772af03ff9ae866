/*
 * Translates the results of syncs and restores into what the settings screen has to show: an
 * error, a notice, and whether the list of wallets may have changed. The classes of the results
 * decide the case.
 */
import {
  WalletAlreadyHere,
  WalletRecreationBlocked,
  WalletRecreationFailed,
} from '#/core/backup/restore/wallet_recreation';
import type { RestoreToDeviceOutcome } from '#/core/backup/sync/account_outcomes';
import { type SyncOutcome, SyncPublished, SyncUpToDate } from '#/core/backup/sync/sync_outcome';
import { type CloudBackupSettingsError, errorOfOutcome } from './cloud_backup_settings_error';
import type { CloudBackupNotice } from './cloud_backup_settings_state';

/** How a piece of work went. */
export interface Ending {
  readonly error?: CloudBackupSettingsError | null;
  readonly notice?: CloudBackupNotice;
  /** The backup may hold other wallets than before. */
  readonly changesWallets?: boolean;
}

export function endingOf(outcome: SyncOutcome, notice: CloudBackupNotice): Ending {
  const hasWorked = outcome instanceof SyncPublished || outcome instanceof SyncUpToDate;
  // Being up to date counts as success and gives the notice too, but only a published sync marks
  // the wallets as changed.
  return hasWorked
    ? { notice, changesWallets: outcome instanceof SyncPublished }
    : { error: errorOfOutcome(outcome) };
}

export function endingOfRestore({ outcome, recreation }: RestoreToDeviceOutcome): Ending {
  // Both cases return before the sync outcome is looked at, since without a wallet on the device
  // its result doesn't matter to the user.
  if (recreation instanceof WalletRecreationBlocked) {
    return { error: 'engineBusy' };
  }
  if (recreation instanceof WalletRecreationFailed) {
    return { error: 'restoreFailed' };
  }
  const notice = recreation instanceof WalletAlreadyHere ? 'walletAlreadyOnPhone' : 'walletRestored';
  // The wallet is on the phone by now, whatever the sync did. A failed sync can therefore give an
  // error together with the notice.
  return { error: errorOfOutcome(outcome), notice, changesWallets: true };
}
