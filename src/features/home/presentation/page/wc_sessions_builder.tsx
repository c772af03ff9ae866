/*
 * Gives its children a way to open the connected dApps while there are sessions, and nothing
 * otherwise. Where WalletConnect is not available, the follower is not mounted, so the service is
 * not even looked up. The sheet's code is loaded on a tap.
 */
import type { ReactNode } from 'react';
import { walletConnectAvailable } from '#/core/wallet_connect/wallet_connect_available';
import { walletConnectServiceToken } from '#/core/wallet_connect/wallet_connect_service';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useListenable } from '#/toolkit/use_listenable';

interface WcSessionsBuilderProps {
  /** Gets what opens the connected dApps, as long as there are any. */
  readonly children: (openDapps?: () => void) => ReactNode;
}

export function WcSessionsBuilder({ children }: WcSessionsBuilderProps) {
  return walletConnectAvailable() ? <SessionsFollower>{children}</SessionsFollower> : children();
}

function SessionsFollower({ children }: WcSessionsBuilderProps) {
  const router = useRouter();
  const service = sl.get(walletConnectServiceToken);
  // Reduced to yes or no: going from two sessions to one changes nothing for the children.
  const hasSessions = useListenable(service, ({ openWalletSessions }) => openWalletSessions.length > 0);
  const open = async () => {
    // Noted before the import is awaited, so any other page that has come on top by then also
    // stops the sheet.
    const top = router.routes.at(-1);
    const { showWcSessionsSheet } = await import('#/features/browser/links/show_wc_sessions_sheet');
    // A second tap meanwhile opens no second one.
    if (top === router.routes.at(-1)) {
      await showWcSessionsSheet(router, service);
    }
  };
  return children(hasSessions ? () => void open() : undefined);
}
