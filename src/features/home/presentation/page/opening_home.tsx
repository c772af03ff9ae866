import { useEffect, useState } from 'react';
import { priceServiceToken, type UsdPrices } from '#/core/prices/price_service';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import type { PendingSwitch } from '#/core/session/pending_switch';
import { sl } from '#/toolkit/locator';
import { PriceRequests } from '../../domain/price_requests';
import { openingStateToken } from '../opening_state';
import { OpeningHomeView } from './opening_home_view';

interface OpeningHomeProps {
  readonly pendingSwitch: PendingSwitch;
  /** The wallet reopens by itself, and the user had hidden its amounts. */
  readonly hidden: boolean;
}

/** Stands in for the home of the wallet that the user has chosen, until that is open. */
export function OpeningHome({ pendingSwitch, hidden }: OpeningHomeProps) {
  const [home, setHome] = useState(() => sl.get(openingStateToken, pendingSwitch));
  const [assets] = useState(() => [...home.balances.values()].map(({ asset }) => asset));
  useEffect(() => {
    const screen = { isActive: true };
    const addPrices = (prices: UsdPrices) =>
      setHome((home) => home.copyWith({ usdPrices: new Map([...home.usdPrices, ...prices]) }));
    new PriceRequests(sl.get(priceServiceToken), screen, addPrices).ask(assets);
    return () => {
      screen.isActive = false;
    };
  }, [assets]);
  const record = sl.get(walletRegistryToken).byId(pendingSwitch.walletId);
  return <OpeningHomeView home={home} walletName={record?.displayName ?? null} hidden={hidden} />;
}
