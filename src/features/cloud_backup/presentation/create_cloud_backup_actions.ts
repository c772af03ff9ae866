/*
 * Turns taps on the settings page into bloc events, asking first where a choice or a confirmation
 * is needed. Simple actions add their event at once. The ones about a wallet open an action sheet
 * and add an event only for the choice that calls for it, so dismissing a sheet changes nothing.
 */
import type { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import { providerName } from '#/core/backup/transport/provider_name';
import { mayCloseWallet } from '#/design_system/alerts/may_close_wallet';
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import type { CloudBackupActions } from './cloud_backup_actions';
import type { CloudBackupSettingsBloc } from './cloud_backup_settings_bloc';
import {
  CloudBackupAddBackRequested,
  CloudBackupBackUpNowRequested,
  CloudBackupCheckRequested,
  CloudBackupEraseRequested,
  CloudBackupLoadRequested,
  CloudBackupRemoveWalletRequested,
  CloudBackupRestoreWalletRequested,
  CloudBackupToggled,
} from './cloud_backup_settings_event';
import { showWalletActionSheet } from './wallet_action_sheet';
import { addBackSheet, removeSheet, restoreSheet } from './wallet_sheets';

export function createCloudBackupActions(
  router: Router,
  route: Route,
  bloc: CloudBackupSettingsBloc,
): CloudBackupActions {
  // A function and not a constant, so each sheet names the provider the bloc holds at the moment
  // it opens.
  const provider = () => providerName(bloc.state.provider);
  const offerRemoval = async (wallet: BackedUpWallet) => {
    if ((await showWalletActionSheet(router, removeSheet(wallet, provider()))) === 'primary') {
      bloc.add(new CloudBackupRemoveWalletRequested({ fingerprint: wallet.fingerprint }));
    }
  };
  // The primary choice restores, the secondary one goes on to the removal sheet, which asks again.
  // Any other result ends here.
  const offerRestore = async (wallet: BackedUpWallet) => {
    const choice = await showWalletActionSheet(router, restoreSheet(wallet, provider()));
    if (choice === 'primary') {
      // Restoring may need the open wallet to close, so the user can still refuse at this point,
      // for instance while that wallet recovers its history. Refusing adds no event.
      if (await mayCloseWallet(router)) {
        bloc.add(new CloudBackupRestoreWalletRequested({ fingerprint: wallet.fingerprint }));
      }
    } else if (choice === 'secondary' && !bloc.isClosed) {
      // The page may have gone while the first sheet was open. The `isClosed` check above keeps a
      // second sheet from opening for a closed bloc.
      await offerRemoval(wallet);
    }
  };
  return {
    back: route.canPop ? () => route.close() : undefined,
    toggle: (enabled) => bloc.add(new CloudBackupToggled({ enabled })),
    backUpNow: () => bloc.add(new CloudBackupBackUpNowRequested()),
    check: () => bloc.add(new CloudBackupCheckRequested()),
    // Loads again once the push has completed, since a restore may have changed what this page
    // shows.
    openRestore: async () => {
      await router.push('/onboarding/cloud-restore');
      bloc.add(new CloudBackupLoadRequested());
    },
    manageBackedUp: (wallet) => {
      // A wallet already here needs no restore, and one with an unknown cause can't be offered it.
      // If the bloc can't restore to this device at all, each wallet gets the removal sheet. For
      // example, one absent from the phone with `unknownCause` null gets the restore sheet only
      // when `canRestoreToThisDevice` is true.
      const isRestorable = !wallet.onThisDevice && wallet.unknownCause === null;
      const offer = bloc.state.canRestoreToThisDevice && isRestorable ? offerRestore : offerRemoval;
      void offer(wallet);
    },
    // Identifies the wallet by `walletId`, as it is one of this device. The events for backed-up
    // wallets carry a fingerprint instead.
    addBack: async (wallet) => {
      if ((await showWalletActionSheet(router, addBackSheet(wallet, provider()))) === 'primary') {
        bloc.add(new CloudBackupAddBackRequested({ walletId: wallet.walletId }));
      }
    },
    // Asks in an alert instead of a sheet, because this concerns the whole backup and not one
    // wallet.
    erase: async () => {
      const isConfirmed = await showAppConfirm(router, {
        title: CloudBackupMessages.eraseTitle,
        message: CloudBackupMessages.cloudBackupEraseBody(provider()),
        cancelLabel: CloudBackupMessages.cancel,
        confirmLabel: CloudBackupMessages.eraseConfirm,
        destructive: true,
        confirmKey: 'cloud_backup_erase_confirm',
      });
      if (isConfirmed) {
        bloc.add(new CloudBackupEraseRequested());
      }
    },
  };
}
