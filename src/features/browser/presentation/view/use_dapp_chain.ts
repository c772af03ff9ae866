import { useEffect, useState } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import type { DappChain } from '#/features/dapps/frame/dapp_chain';
import { loadDappChain } from '#/features/dapps/load_dapp_chain';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import type { BrowserTabsCubit } from '../../domain/browser_tabs_cubit';

/**
 * What joins the tabs to the open wallet: null where web apps find none, undefined while it is loaded, for no page may begin
 * without it. While the component is there, people are asked above it what pages want.
 */
export function useDappChain(coin: CoinType | null, tabs: BrowserTabsCubit): DappChain | null | undefined {
  const router = useRouter();
  // The browser of all pages can start meanwhile.
  useEffect(() => sl.get(deviceToken).webViews.prepare(), []);
  const [chain, setChain] = useState<DappChain | null | undefined>(coin ? undefined : null);
  useEffect(() => {
    let isGone = false;
    const load = async (coin: CoinType) => {
      const loaded = await loadDappChain(coin);
      await loaded?.prepareTabs?.();
      if (!isGone) {
        setChain(loaded);
      }
    };
    if (coin) {
      void load(coin);
    }
    return () => {
      isGone = true;
    };
  }, [coin]);
  useEffect(
    () =>
      chain?.installPrompter(router, {
        isShown: (tabId) => tabs.state.activeId === tabId,
        addListener: (onChange) => tabs.addListener(onChange),
      }),
    [chain, router, tabs],
  );
  return chain;
}
