/*
 * Keeps one DappPromptHost on the stream of links for whichever profile is active. A change of
 * profile stops the host and makes a new one, which takes the session manager and the snack bars
 * from the locator. Where wallet connect is not available nothing is followed, and the returned
 * Cancel has nothing to do.
 */
import { activeProfileToken } from './core/profile/active_profile';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { walletConnectAvailable } from './core/wallet_connect/wallet_connect_available';
import type { DappPromptHost } from './features/browser/links/dapp_prompt_host';
import type { Cancel } from './toolkit/cancel';
import { sl } from './toolkit/locator';
import type { Router } from './toolkit/navigation/router';
import { snackBarsToken } from './toolkit/overlays/snack_bars';
import type { Stream } from './toolkit/stream';

/** Answers the links with which web apps open the app, in each profile its own. */
export function followDappLinks(router: Router, links: Stream<string>): Cancel {
  if (!walletConnectAvailable()) {
    return () => {};
  }
  const profile = sl.get(activeProfileToken);
  let host: DappPromptHost | null = null;
  let isOver = false;
  const restart = async () => {
    // Even a module that is already loaded is awaited here, so the Cancel may run meanwhile. That
    // is why isOver is read after this line.
    const { DappPromptHost } = await import('./features/browser/links/dapp_prompt_host');
    // Two restarts may overlap. Each stops the host that it finds after its own import, so at most
    // one is left.
    host?.stop();
    host = isOver
      ? null
      : new DappPromptHost({
          router,
          links,
          session: sl.get(walletSessionManagerToken),
          snackBars: sl.get(snackBarsToken),
        });
  };
  void restart();
  const stopFollowing = profile.addListener(() => void restart());
  return () => {
    isOver = true;
    stopFollowing();
    host?.stop();
  };
}
