import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { SettingsMessages } from '#/l10n/settings_messages';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';

/** Lets the open wallet read its history anew, once the user has agreed, and shows it on the home. */
export async function rescanOpenWallet(router: Router): Promise<void> {
  const session = sl.get(walletSessionManagerToken);
  const snackBars = sl.get(snackBarsToken);
  const { wallet } = session;
  const settings = router.routes.at(-1);
  const isWanted = await showAppConfirm(router, {
    title: SettingsMessages.rescanQuestion,
    message: SettingsMessages.rescanWarning,
    cancelLabel: SettingsMessages.cancel,
    confirmLabel: SettingsMessages.rescanConfirm,
    confirmKey: 'settings_rescan_confirm',
  });
  if (!isWanted || !wallet || session.wallet !== wallet) {
    return;
  }
  try {
    await wallet.rescan();
  } catch (error) {
    AppLogger.e('Settings: the rescan did not start', error);
    // One that was cut off by the wallet's end is nobody's concern.
    if (session.wallet === wallet) {
      snackBars.show(SettingsMessages.rescanFailed);
    }
    return;
  }
  // A busy engine can keep them waiting, and the user goes on meanwhile.
  if (session.wallet === wallet) {
    snackBars.show(SettingsMessages.rescanStarted);
    if (router.routes.at(-1) === settings) {
      router.go('/');
    }
  }
}
