import { CoinType } from '#/core/coins/coin_type';
import { CompanionTabBinding } from '#/features/dapps/bridge/companion_tab_binding';
import { companionBridgeToken } from '#/features/dapps/domain/companion_bridge';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { BrowserTab } from '../domain/browser_tab';
import type { BrowserTabBinding } from './browser_tab_binding';

/** What joins a tab to the open wallet, by its chain. Null: its pages find no wallet, which is so on most chains yet. */
export function tabBindingFor(
  coin: CoinType | null,
  { bridgeToken, id }: BrowserTab,
): BrowserTabBinding | null {
  if (coin !== CoinType.zano) {
    return null;
  }
  const { clock } = sl.get(deviceToken);
  return new CompanionTabBinding({ bridge: sl.get(companionBridgeToken), clock, tabId: id, bridgeToken });
}
