/*
 * Follows the states of a `WalletsBloc` and acts on its one-shot fields: it leaves for home or the
 * unlock screen, says that another wallet is still opening, or shows an error.
 */
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { showStillOpening } from './show_still_opening';
import type { WalletsBloc } from './wallets_bloc';

/** Goes where a tap on a wallet leads, or says why it leads nowhere. */
export function useWalletsSignals(wallets: WalletsBloc, onLeaving: () => void = () => {}): void {
  const router = useRouter();
  useBlocListener(wallets, ({ navigateHome, navigateUnlock, switchBusy, error }) => {
    if (navigateHome || navigateUnlock) {
      // The caller has its turn before the route changes. Navigation goes before the other signals
      // if several are set.
      onLeaving();
      router.go(navigateHome ? '/' : '/unlock');
    } else if (switchBusy) {
      showStillOpening(sl.get(walletSessionManagerToken));
    } else if (error !== null) {
      sl.get(snackBarsToken).show(error);
    }
  });
}
