/*
 * Builds the swap page for the wallet whose session is active, and shows something else while
 * there is no such session. `ActiveSessionScope` picks one of three builders: the page itself, a
 * loading page while a wallet opens, or a hint that none is selected.
 */
import type { ReactNode } from 'react';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { LoadingView } from '#/design_system/views/loading_view';
import { NoWalletSelectedView } from '#/design_system/views/no_wallet_selected_view';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './unified_swap_view.module.css';

/** For the open wallet. Another wallet begins anew. */
export function SwapPageScope({ build }: { build: (walletId: string) => ReactNode }) {
  return (
    <ActiveSessionScope
      builder={build}
      pendingBuilder={() => <OpeningWallet />}
      noWalletBuilder={() => <NoWalletSelectedView />}
    />
  );
}

/** Stands there while another wallet opens. */
function OpeningWallet() {
  // Borrows the stylesheet of the swap view, so that header and content sit in the same layout.
  return (
    <ZareriBackground>
      <main className={styles.page}>
        <PushScreenHeader title={SwapFormMessages.title} />
        <div className={styles.content}>
          <LoadingView />
        </div>
      </main>
    </ZareriBackground>
  );
}
