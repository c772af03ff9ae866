/*
 * Listens for wallet switches that failed and shows their message in a snack bar. Its action makes
 * the failed wallet the active one and opens the unlock page, as long as the session and the route
 * still allow it.
 */
import { useEffect, useEffectEvent } from 'react';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { type FailedWalletSwitch, failedWalletSwitchesToken } from '#/core/session/failed_wallet_switch';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { ShellMessages } from '#/l10n/shell_messages';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { readingTime } from '#/toolkit/overlays/reading_time';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';

/** Tells when a wallet that was shown already didn't open, and offers another try where no wallet is left. */
export function useFailedSwitches(session: WalletSessionManager): void {
  const router = useRouter();
  const route = useRoute();

  /** The message stays for a while, and much can happen meanwhile. */
  const mayUnlock = () =>
    router.routes.includes(route) && session.wallet === null && session.pendingSwitch.value === null;

  const unlock = async (walletId: string) => {
    const activeWallet = sl.get(activeWalletStoreToken);
    // Written only when the store names another wallet.
    if (mayUnlock() && activeWallet.activeWalletId !== walletId) {
      await activeWallet.write(walletId);
    }
    // Asked again because a wallet may have opened, or the route gone, during the write.
    if (mayUnlock()) {
      router.go('/unlock');
    }
  };

  const show = useEffectEvent(({ walletId, message }: FailedWalletSwitch) => {
    const action = { label: ShellMessages.tryAgain, onPressed: () => void unlock(walletId) };
    const durationMs = readingTime(message);
    // Whether there is an action is settled when the failure arrives; `mayUnlock` decides anew at
    // the press.
    sl.get(snackBarsToken).replace(message, { durationMs, ...(!session.wallet && { action }) });
  });
  // Listens once, while the effect event sees the latest render. What `listen` returns ends the
  // listening on unmount.
  useEffect(() => sl.get(failedWalletSwitchesToken).listen(show), []);
}
