import { useEffect, useState } from 'react';
import { aliasBannerStoreToken } from '#/core/aliases/alias_banner_store';
import { aliasServiceToken } from '#/core/aliases/alias_service';
import { priceServiceToken, type UsdPrices } from '#/core/prices/price_service';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import type { PendingSwitch } from '#/core/session/pending_switch';
import { rememberedAliasState } from '#/features/aliases/presentation/alias_controller';
import { sl } from '#/toolkit/locator';
import { PriceRequests } from '../../domain/price_requests';
import { openingStateToken } from '../opening_state';
import { HomeView } from './home_view';
import { idleHomeActions } from './idle_home_actions';

interface OpeningHomeProps {
  readonly pendingSwitch: PendingSwitch;
  /** The wallet reopens by itself, and the user had hidden its amounts. */
  readonly hidden: boolean;
}

/** Stands in for the home of the wallet that the user has chosen, until that is open. */
export function OpeningHome({ pendingSwitch, hidden }: OpeningHomeProps) {
  const { walletId } = pendingSwitch;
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
  const [aliases] = useState(() =>
    rememberedAliasState({
      aliases: sl.get(aliasServiceToken),
      banners: sl.get(aliasBannerStoreToken),
      walletId,
    }),
  );
  return (
    <HomeView
      isOpening
      home={home}
      walletName={sl.get(walletRegistryToken).byId(walletId)?.displayName ?? null}
      aliasHandle={aliases.handle}
      offersAlias={aliases.isOffered}
      isRestoring={false}
      isFirstFrame={false}
      hidden={hidden}
      lastSyncedAt={null}
      offline={null}
      connection={null}
      actions={idleHomeActions}
    />
  );
}
