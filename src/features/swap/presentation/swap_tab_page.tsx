import { useState } from 'react';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { ZareriBackground } from '#/design_system/surfaces/zareri_background';
import { LoadingView } from '#/design_system/views/loading_view';
import { NoWalletSelectedView } from '#/design_system/views/no_wallet_selected_view';
import { ActiveSessionScope } from '#/features/shell/presentation/active_session_scope';
import { SwapScreenMessages } from '#/l10n/swap_screen_messages';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { SwapModeTabs } from './swap_mode_tabs';
import type { SwapRamp, SwapScreenMode } from './swap_ramp';
import { UnifiedSwapPage } from './unified_swap_page';
import styles from './unified_swap_view.module.css';

export { initSwapScreens as register } from '../injection_container';

interface SwapTabPageProps extends RouteMatch {
  /** Left out: nothing is bought or sold here. */
  readonly ramp?: SwapRamp;
}

/** Swaps from and into the open wallet. Another wallet begins anew. */
export default function SwapTabPage({ location, ramp }: SwapTabPageProps) {
  const [mode, setMode] = useState(() => modeOf(location.query.get('mode')));
  const tabs = ramp && <SwapModeTabs mode={mode} onChanged={setMode} />;
  return (
    <ActiveSessionScope
      builder={(walletId) =>
        ramp && mode !== 'swap' ? ramp.build(mode, tabs) : <UnifiedSwapPage walletId={walletId} tabs={tabs} />
      }
      pendingBuilder={() => <OpeningWallet />}
      noWalletBuilder={() => <NoWalletSelectedView />}
    />
  );
}

function modeOf(word: string | undefined): SwapScreenMode {
  return word === 'buy' || word === 'sell' ? word : 'swap';
}

/** Stands there while another wallet opens. */
function OpeningWallet() {
  return (
    <ZareriBackground>
      <main className={styles.page}>
        <PushScreenHeader title={SwapScreenMessages.title} />
        <div className={styles.content}>
          <LoadingView />
        </div>
      </main>
    </ZareriBackground>
  );
}
