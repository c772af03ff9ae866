/*
 * Builds a filled, already loaded home state for one coin. The coin's capabilities decide which
 * assets get a balance, whether a stake is present and whether the shielded pool fields are added
 * at all. The amounts agree with each other: the three filled pools, 12.5 + 7.25 + 12,325.9289,
 * add up to the 12,345.6789 of the first asset.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { AssetBalance } from '#/core/assets/asset_balance';
import { isUsdStablecoin } from '#/core/assets/is_usd_stablecoin';
import { nativeAsset } from '#/core/assets/native_asset';
import { verifiedAssets } from '#/core/assets/verified_assets';
import type { CoinType } from '#/core/coins/coin_type';
import { ZcashProtocol } from '#/core/money/coin_protocol';
import { PoolMigrationStatus } from '#/core/wallet/pool_migration';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { sampleTransfers, units } from '#/features/history/testing/sample_activity';
import { WalletHomeState } from '../presentation/wallet_home_state';

/**
 * The home of a synced wallet with all that its chain brings along: tokens, locked funds, stakes, and on Zcash the offers
 * to shield and to migrate. For anything else: `sampleHomeState(coin).copyWith({ … })`.
 */
export function sampleHomeState(coin: CoinType, now = new Date()): WalletHomeState {
  // These flags are looked up by the coin's name and are the sole switch between the variants, so
  // a coin without shielded pools keeps what the empty state holds for those fields.
  const { multiAsset, nativeStaking, shieldedPools } = chainCapabilities[coin.name];
  const native = nativeAsset(coin);
  const assets = multiAsset ? verifiedAssets.filter((asset) => asset.chainCoin === coin) : [native];
  const balances = assets.map((asset, index) => {
    // Each further asset has a fifth of the one before: 12,345.6789, then 2,469.13578, then
    // 493.827156.
    const total = units(asset, 12_345.6789 / 5 ** index);
    // Only the first asset has a locked part, a quarter of it. Multiplying before dividing keeps
    // the bigint division from rounding early.
    return new AssetBalance({ asset, total, unlocked: index === 0 ? (total * 3n) / 4n : total });
  });
  return WalletHomeState.empty.copyWith({
    status: 'loaded',
    coin,
    balances: new Map(balances.map((balance) => [balance.asset.id, balance])),
    balancesLive: true,
    enabledAssetIds: new Set(assets.map(({ id }) => id)),
    usdPrices: new Map(assets.map((asset) => [asset.id, isUsdStablecoin(asset) ? 1 : 31.37])),
    stakedBalance: nativeStaking ? units(native, 32) : null,
    recentTransfers: sampleTransfers(coin, now.getTime()).slice(0, 10),
    recentTransfersSampledAt: now,
    syncStatus: SyncedSyncStatus.instance,
    ...(shieldedPools && {
      poolBalances: new Map([
        ['transparent', units(native, 12.5)],
        ['sapling', units(native, 7.25)],
        ['orchard', units(native, 12_325.9289)],
        ['ironwood', 0n],
      ]),
      shieldableBalance: units(native, 12.5),
      shieldMinimum: ZcashProtocol.shieldMinimumAtomic,
      migration: new PoolMigrationStatus({ notesLeft: 3, progress: 0.4, amountLeft: units(native, 7.25) }),
    }),
  });
}
