/*
 * Checks what `WalletHomeState` derives from its fields: the listed assets, whether there are
 * funds, what is locked, and when a dollar total can be shown. The states are built by `stateOf`
 * and varied with `copyWith`, so no wallet or bloc runs.
 */
import { expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { WalletHomeState } from './wallet_home_state';

const { tdUsd, zano } = VerifiedAssets;
const token = new Asset({ id: 't', ticker: 'TOK', name: 'Token', decimals: 6 });

/**
 * All the assets given are enabled and their balances live. Without a third value an amount is
 * wholly unlocked.
 */
function stateOf(coin: CoinType, balances: readonly [Asset, total: bigint, unlocked?: bigint][]) {
  return WalletHomeState.empty.copyWith({
    status: 'loaded',
    coin,
    balancesLive: true,
    enabledAssetIds: new Set(balances.map(([{ id }]) => id)),
    balances: new Map(
      balances.map(([asset, total, unlocked = total]) => [
        asset.id,
        new AssetBalance({ asset, total, unlocked }),
      ]),
    ),
  });
}
const listed = (state: WalletHomeState) => state.whitelistedAssets.map(({ asset }) => asset.id);

test('a chain without tokens lists its coin alone, others never what calls itself Monero', () => {
  // One poses by its ticker and one by its name, each in unusual letter case.
  const disguised = [token.copyWith({ id: 'x', ticker: 'xmr' }), token.copyWith({ id: 'y', name: 'MONERO' })];
  const held = [token, ...disguised].map((asset): [Asset, bigint] => [asset, 5n]);
  const native = nativeAsset(CoinType.monero);
  // The tokens are held and enabled, yet only the coin is listed, even at zero. Without a balance
  // for the coin the list is empty.
  expect(listed(stateOf(CoinType.monero, [...held, [native, 0n]]))).toEqual([native.id]);
  expect(listed(stateOf(CoinType.monero, held))).toEqual([]);
  const state = stateOf(CoinType.zano, [...held, [zano, 0n], [tdUsd, 0n]]).copyWith({
    enabledAssetIds: new Set(),
  });
  expect(listed(state)).toEqual([tdUsd.id, zano.id]);
  // Enabling brings back the plain token but not the disguised ones. Both sides are sorted because
  // only membership counts here.
  expect(listed(state.copyWith({ enabledAssetIds: new Set(['t', 'x', 'y']) })).sort()).toEqual(
    [tdUsd.id, zano.id, 't'].sort(),
  );
});

test('what is remembered of a wallet is no funds yet, but its lock shows', () => {
  const state = stateOf(CoinType.zano, [
    [zano, 30n, 10n],
    [tdUsd, 0n],
  ]).copyWith({
    recentTransfers: [
      new WalletTransfer({
        txId: 'a',
        assetId: '',
        amount: 20n,
        incoming: true,
        confirmations: 3,
        timestamp: new Date(0),
      }),
    ],
    recentTransfersSampledAt: new Date(0),
  });
  // 30 in total less 10 unlocked leaves 20 locked.
  expect([state.holdsFunds, state.lockedBalance?.locked.map(({ amount }) => amount)]).toEqual([true, [20n]]);
  expect(state.lockedBalance?.sample).toMatchObject({ blocksMissing: 7, since: new Date(0) });
  // `holdsFunds` insists on live balances; the lock is computed from balances and transfers
  // whatever their age.
  const remembered = state.copyWith({ balancesLive: false });
  expect([remembered.holdsFunds, remembered.lockedBalance]).toEqual([false, state.lockedBalance]);
  expect(stateOf(CoinType.solana, []).copyWith({ stakedBalance: 1n }).holdsFunds).toBe(true);
});

test('there is a total once there is a price, or nothing but dollars', () => {
  const dollars = stateOf(CoinType.zano, [[tdUsd, 5n]]);
  const mixed = stateOf(CoinType.zano, [
    [tdUsd, 5n],
    [zano, 5n],
  ]);
  // Neither has a price: the first passes because it lists dollars alone, the second fails on
  // `zano`.
  expect([dollars.pricesReady, mixed.pricesReady]).toEqual([true, false]);
  expect(mixed.copyWith({ usdPrices: new Map([[zano.id, 1]]) }).pricesReady).toBe(true);
});
