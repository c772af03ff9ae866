import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { WalletListMessages } from '#/l10n/wallet_list_messages';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';

/** Says that another wallet is still being opened, at most until it is. */
export function showStillOpening({ pendingSwitch }: WalletSessionManager): void {
  const end = sl.get(snackBarsToken).show(WalletListMessages.stillOpening);
  const stop = pendingSwitch.addListener(() => {
    if (!pendingSwitch.value) {
      stop();
      end();
    }
  });
}
