/*
 * Builds a loaded home state without asking the wallet, from what is cached under its id.
 * Balances, transfers, offers and prices come from the snapshot cache; the user's asset order and
 * enabled assets come from their own services. The token declared here lets the locator hand out
 * such a state for a given wallet id and coin.
 */
import { FeatureFlags } from '#/config/feature_flags';
import { AssetBalance } from '#/core/assets/asset_balance';
import type { AssetOrderService } from '#/core/assets/asset_order_service';
import type { AssetRegistry } from '#/core/assets/asset_registry';
import type { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { builtInTokensOf } from '#/core/assets/built_in_tokens_of';
import type { CoinType } from '#/core/coins/coin_type';
import { ZcashProtocol } from '#/core/money/coin_protocol';
import type { PriceService } from '#/core/prices/price_service';
import type { WalletSnapshotCache } from '#/core/wallet_data/wallet_snapshot_cache';
import { token } from '#/toolkit/locator';
import { zeroSeedFor } from '../domain/zero_seed_for';
import { WalletHomeState } from './wallet_home_state';

export interface OpeningServices {
  readonly assetOrder: AssetOrderService;
  readonly assetRegistry: AssetRegistry;
  readonly prices: PriceService;
  readonly snapshots: WalletSnapshotCache;
  readonly visibility: AssetVisibilityService;
}

interface OpeningWallet {
  readonly walletId: string;
  readonly coin: CoinType;
}

/** What the wallet showed last, for the time until it tells something itself. */
export function openingState(
  { assetOrder, assetRegistry, prices, snapshots, visibility }: OpeningServices,
  { walletId, coin }: OpeningWallet,
): WalletHomeState {
  // Null means that no balances are stored, and only then are the zero rows used. A stored map is
  // taken as it is, even an empty one.
  const remembered = snapshots.readBalances(walletId);
  const balances = remembered ?? new Map([...zeroSeedFor(coin), ...zeroTokens(coin, visibility.enabled)]);
  const transfers = snapshots.readTransfers(walletId) ?? [];
  // The registry and the price lookup below work on just the assets that have a row.
  const assets = [...balances.values()].map(({ asset }) => asset);
  const offers = snapshots.readOffers(walletId);
  // Building the state therefore also changes the registry, which others may share.
  assetRegistry.learn(assets);
  // Cached prices are spread last and win: a snapshot price of 2.0 and a cached one of 2.1 for the
  // same id give 2.1. A stake of 0n still shows the staking card, while null hides it. The loose
  // comparison with null covers both a wallet without stored offers and offers without a
  // shieldable balance. The wallet counts as unread only if it has neither stored balances nor a
  // time of last sync.
  return WalletHomeState.empty.copyWith({
    status: 'loaded',
    coin,
    balances,
    isUnread: remembered === null && snapshots.readSyncedAt(walletId) === null,
    enabledAssetIds: visibility.enabled,
    assetOrder: assetOrder.order(walletId),
    usdPrices: new Map([...(snapshots.readPrices(walletId) ?? []), ...prices.cachedUsdPrices(assets)]),
    stakedBalance: FeatureFlags.nativeStakingFor(coin) ? (offers?.stakedBalance ?? 0n) : null,
    shieldableBalance: offers?.shieldableBalance ?? null,
    shieldMinimum: offers?.shieldableBalance == null ? null : ZcashProtocol.shieldMinimumAtomic,
    migration: offers?.migration ?? null,
    recentTransfers: transfers,
    recentTransfersSampledAt: snapshots.readPendingClock(walletId)?.since ?? null,
    recentTransfersSought: transfers.length === 0,
  });
}

/** The home of a wallet that still opens: `sl.get(openingStateToken, pendingSwitch)`. */
export const openingStateToken = token<WalletHomeState, OpeningWallet>('WalletHomeState opening');

/** Their rows are there from the start: the wallet lists them also when it has none. */
function zeroTokens(coin: CoinType, enabledIds: ReadonlySet<string>) {
  // Keeps the mainnet tokens that the user has enabled, as pairs of id and balance, ready to be
  // spread into the map of balances.
  return builtInTokensOf(coin.name)
    .filter(({ id, network }) => network === 'mainnet' && enabledIds.has(id))
    .map((asset) => [asset.id, new AssetBalance({ asset, total: 0n, unlocked: 0n })] as const);
}
