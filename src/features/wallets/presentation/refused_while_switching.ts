import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';

/** Whether another wallet is still being opened; then it says so. */
export function refusedWhileSwitching({ pendingSwitch }: WalletSessionManager): boolean {
  if (!pendingSwitch.value) {
    return false;
  }
  sl.get(snackBarsToken).show(WalletListMessages.stillOpening);
  return true;
}
