/*
 * Joins swapping, buying and selling on one page with one row of tabs. The address sets the mode
 * when the page opens, and from then on the tabs do. Both views stay in the tree inside a
 * KeptView, so each keeps what was typed, and only the one that shows gets the tabs.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { SwapPageScope } from '#/features/swap/presentation/swap_page_scope';
import { UnifiedSwapPage } from '#/features/swap/presentation/unified_swap_page';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import type { RampFlow } from '../domain/ramp_flow';
import { KeptView } from './modes/kept_view';
import { SwapModeTabs } from './modes/swap_mode_tabs';
import { swapScreenModeOf } from './modes/swap_screen_mode';
import { RampView } from './ramp_view';
import styles from './swap_with_ramp_page.module.css';

export { initRampDependencies as register } from '../injection_container';

/** The swap page of those who can also buy and sell. */
export default function SwapWithRampPage({ location: { query } }: RouteMatch) {
  const [mode, setMode] = useState(() => swapScreenModeOf(query.get('mode')));
  // Remembers the last choice between buying and selling, so the hidden view keeps its flow while
  // swaps show. It starts as 'buy' if the page opens on swaps.
  const [flow, setFlow] = useState<RampFlow>(mode === 'sell' ? 'sell' : 'buy');
  const isSwap = mode === 'swap';
  const control = useRef<HTMLDivElement>(null);
  const shown = useRef(mode);
  // Runs before the browser paints. On the first render both modes are equal, so opening the page
  // moves no focus.
  useLayoutEffect(() => {
    if (shown.current !== mode) {
      shown.current = mode;
      // The tab that was pressed has gone with its view.
      control.current?.querySelector<HTMLElement>('[aria-pressed="true"]')?.focus({ preventScroll: true });
    }
  }, [mode]);
  const tabs = (
    <SwapModeTabs
      ref={control}
      mode={mode}
      onChanged={(chosen) => {
        setMode(chosen);
        if (chosen !== 'swap') {
          setFlow(chosen);
        }
      }}
    />
  );
  return (
    <SwapPageScope
      build={(walletId) => (
        <div className={styles.lowerScreen}>
          <div className={styles.page}>
            <KeptView isShown={isSwap}>
              <UnifiedSwapPage walletId={walletId} tabs={isSwap && tabs} />
            </KeptView>
            <KeptView isShown={!isSwap}>
              <RampView
                walletId={walletId}
                flow={flow}
                assetId={query.get('asset') ?? null}
                tabs={!isSwap && tabs}
              />
            </KeptView>
          </div>
        </div>
      )}
    />
  );
}
