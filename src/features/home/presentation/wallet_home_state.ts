import { chainCapabilities } from '#/config/chain_capabilities';
import { dollarTokenAssetId } from '#/config/deployment';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { nativeAsset } from '#/core/assets/native_asset';
import { orderHomeAssets } from '#/core/assets/order_home_assets';
import { isMoneroInDisguise } from '#/core/assets/receivable_assets';
import { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import type { UsdPrices } from '#/core/prices/price_service';
import { computeLockedBalanceSummary } from '#/core/sync/compute_locked_balance_summary';
import type { LockedBalanceSummary } from '#/core/sync/locked_balance_summary';
import { settlementOf } from '#/core/sync/settlement_of';
import type { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import type { PoolName } from '#/core/wallet/pool_name';
import { NotConnectedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { Value } from '#/toolkit/value';
import type { PoolActionNotice } from '../domain/pool_action_notice';
import type { ShieldPlan } from '../domain/shield_plan';

/** "initial": there is nothing to show yet. "error": the wallet did not open, and only a load tries again. */
export type WalletHomeStatus = 'initial' | 'loaded' | 'error';

interface Funds {
  /** By asset id: all that the wallet holds. The home lists `whitelistedAssets`. */
  readonly balances: ReadonlyMap<string, AssetBalance>;
  /** The wallet itself has told its balances. Until then they are those of last time. */
  readonly balancesLive: boolean;
  /** The wallet was never synced, and the zeros don't say that it is empty. */
  readonly isUnread: boolean;
  readonly enabledAssetIds: ReadonlySet<string>;
  /** In which the user arranged them: asset ids. */
  readonly assetOrder: readonly string[];
  readonly usdPrices: UsdPrices;
  /** In atomic units; null where the chain has no staking, or nobody has looked yet. */
  readonly stakedBalance: bigint | null;
}

interface Activity {
  /** The newest ten. Another list each time that they were read, so that listeners compare it with `!==`. */
  readonly recentTransfers: readonly WalletTransfer[];
  /** Since when the slowest of those that are pending has had its confirmations. */
  readonly recentTransfersSampledAt: Date | null;
  /** The service that knows the chain's activity could not be asked. */
  readonly recentTransfersUnavailable: boolean;
  /** Some may still come to light: nobody has read any yet, or older ones are being gone through. */
  readonly recentTransfersSought: boolean;
  /** A payment that has just arrived. */
  readonly newIncoming: WalletTransfer | null;
}

/** What isn't known is null. Times are in milliseconds. */
interface Sync {
  /** Another object for each report of the wallet: compare it with `!==`. */
  readonly syncStatus: SyncStatus;
  readonly syncEta: number | null;
  readonly syncBlocksPerSec: number | null;
  /** From 0 to 1. */
  readonly syncDisplayProgress: number | null;
  /** Since the sync began. */
  readonly syncElapsed: number | null;
  /** The app is back, and the wallet catches up. */
  readonly isReconnecting: boolean;
  /** The user has pulled the screen down. */
  readonly isRefreshing: boolean;
}

/** Of a Zcash wallet; others keep the empty values. Amounts are in atomic units. */
interface Pools {
  readonly poolBalances: ReadonlyMap<PoolName, bigint>;
  /** Transparent funds that can be shielded. */
  readonly shieldableBalance: bigint | null;
  /** The smallest amount that is worth it. */
  readonly shieldMinimum: bigint | null;
  readonly shieldSnoozed: boolean;
  /** The prepared shield: the user is to confirm it or not. */
  readonly shieldPlan: ShieldPlan | null;
  readonly migration: PoolMigrationStatus | null;
  /** A shield or migration step runs. */
  readonly poolActionBusy: boolean;
  readonly poolNotice: PoolActionNotice | null;
}

interface Loading {
  readonly status: WalletHomeStatus;
  readonly coin: CoinType;
  /** Of the last load that failed. */
  readonly failure: Failure | null;
  /** The same as a sentence for the user. */
  readonly errorMessage: string | null;
}

/** Several parts of the screen ask for the assets, and a wallet can hold hundreds. */
const sorted = new WeakMap<WalletHomeState, readonly AssetBalance[]>();

/** All that the home screen shows of the open wallet. */
export class WalletHomeState extends Value<Loading & Funds & Activity & Sync & Pools> {
  static readonly empty = new WalletHomeState({
    status: 'initial',
    coin: CoinType.zano,
    failure: null,
    errorMessage: null,
    balances: new Map(),
    balancesLive: false,
    isUnread: false,
    enabledAssetIds: new Set(),
    assetOrder: [],
    usdPrices: new Map(),
    stakedBalance: null,
    recentTransfers: [],
    recentTransfersSampledAt: null,
    recentTransfersUnavailable: false,
    recentTransfersSought: false,
    newIncoming: null,
    syncStatus: NotConnectedSyncStatus.instance,
    syncEta: null,
    syncBlocksPerSec: null,
    syncDisplayProgress: null,
    syncElapsed: null,
    isReconnecting: false,
    isRefreshing: false,
    poolBalances: new Map(),
    shieldableBalance: null,
    shieldMinimum: null,
    shieldSnoozed: false,
    shieldPlan: null,
    migration: null,
    poolActionBusy: false,
    poolNotice: null,
  });

  /** The balances that the home lists, in their order. */
  get whitelistedAssets(): readonly AssetBalance[] {
    const assets = sorted.get(this) ?? orderHomeAssets(this.assetOrder, this.usdPrices, listedBalances(this));
    sorted.set(this, assets);
    return assets;
  }

  /** False as long as nobody knows for certain. */
  get holdsFunds(): boolean {
    const isStaked = (this.stakedBalance ?? 0n) > 0n;
    return this.balancesLive && (isStaked || listedBalances(this).some(({ total }) => total > 0n));
  }

  /** Null when nothing is locked. */
  get lockedBalance(): LockedBalanceSummary | null {
    return computeLockedBalanceSummary({
      balances: this.whitelistedAssets,
      settlement: settlementOf(this.coin),
      transfers: this.recentTransfers,
      sampledAt: this.recentTransfersSampledAt,
      prices: this.usdPrices,
    });
  }

  /** There is a total in dollars to show. */
  get pricesReady(): boolean {
    return (
      this.usdPrices.size > 0 || listedBalances(this).every(({ asset }) => asset.id === dollarTokenAssetId)
    );
  }

  get unshieldedBalance(): bigint {
    return this.shieldableBalance ?? 0n;
  }

  get canShield(): boolean {
    return this.shieldMinimum !== null && this.unshieldedBalance >= this.shieldMinimum;
  }

  get offersShield(): boolean {
    return this.canShield && !this.shieldSnoozed;
  }

  get offersMigration(): boolean {
    return this.migration !== null && this.migration.notesLeft !== 0;
  }
}

function listedBalances({ balances, coin, enabledAssetIds }: WalletHomeState): readonly AssetBalance[] {
  if (!chainCapabilities[coin.name].multiAsset) {
    const native = balances.get(nativeAsset(coin).id);
    return native ? [native] : [];
  }
  return [...balances.values()].filter(
    ({ asset }) =>
      !isMoneroInDisguise(asset) &&
      (AssetVisibilityService.isAlwaysOn(asset.id) || enabledAssetIds.has(asset.id)),
  );
}
