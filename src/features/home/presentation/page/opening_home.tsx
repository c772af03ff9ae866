/*
 * Shows the home of a wallet whose switch is still pending, from the state that the locator gives
 * for that switch. That state is taken once at mount, and prices are merged into it when they
 * arrive. What is tapped meanwhile goes through `holdTap` to the parent, which hands the last tap
 * back as `heldTap`, so that the view can mark the action as awaited.
 */
import { useEffect, useMemo, useState } from 'react';
import { aliasBannerStoreToken } from '#/core/aliases/alias_banner_store';
import { aliasServiceToken } from '#/core/aliases/alias_service';
import { priceServiceToken, type UsdPrices } from '#/core/prices/price_service';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import type { PendingSwitch } from '#/core/session/pending_switch';
import { walletSnapshotCacheToken } from '#/core/wallet_data/wallet_snapshot_cache';
import { rememberedAliasState } from '#/features/aliases/presentation/alias_controller';
import { sl } from '#/toolkit/locator';
import { PriceRequests } from '../../domain/price_requests';
import { useConnection } from '../offline/use_connection';
import { openingStateToken } from '../opening_state';
import { type HeldTap, heldActions } from './held_tap';
import { HomeView } from './home_view';
import type { HiddenAmounts } from './use_hidden_amounts';

interface OpeningHomeProps extends HiddenAmounts {
  readonly pendingSwitch: PendingSwitch;
  readonly heldTap: HeldTap | null;
  /** For the home that takes the place of this one. */
  readonly holdTap: (tap: HeldTap | null) => void;
}

/** Stands in for the home of the wallet that the user has chosen, until that is open. */
export function OpeningHome({ pendingSwitch, heldTap, holdTap, hidden, toggleHidden }: OpeningHomeProps) {
  const { walletId } = pendingSwitch;
  // One that was meant for another wallet is over.
  useEffect(() => holdTap(null), [holdTap]);
  const actions = useMemo(() => heldActions(walletId, holdTap), [walletId, holdTap]);
  const { isOffline, isRetrying, retry } = useConnection();
  // An initializer runs at mount and not again, so a changed `pendingSwitch` alone doesn't replace
  // the state, the assets or the aliases here. Another wallet needs a new mount.
  const [home, setHome] = useState(() => sl.get(openingStateToken, pendingSwitch));
  // Kept apart from `home`, because the effect below depends on this array. One derived anew at
  // each render would ask for the prices again after every answer.
  const [assets] = useState(() => [...home.balances.values()].map(({ asset }) => asset));
  useEffect(() => {
    const screen = { isActive: true };
    // Merges into the latest state, not into the one from when the question was asked. With a and
    // b known at 1 and 2, an answer of 3 for b leaves a at 1 and sets b to 3.
    const addPrices = (prices: UsdPrices) =>
      setHome((home) => home.copyWith({ usdPrices: new Map([...home.usdPrices, ...prices]) }));
    new PriceRequests(sl.get(priceServiceToken), screen, addPrices).ask(assets);
    return () => {
      // Changes the same object that the request was given, so the flag tells it that nobody waits
      // for prices any more.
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
      lastSyncedAt={isOffline ? sl.get(walletSnapshotCacheToken).readSyncedAt(walletId) : null}
      offline={isOffline ? { isRetrying } : null}
      connection={null}
      awaited={heldTap?.action}
      actions={{ ...actions, toggleHidden, retryConnection: retry }}
    />
  );
}
