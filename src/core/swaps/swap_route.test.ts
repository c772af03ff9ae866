/*
 * Checks which route and direction a swap takes, given its two assets and the wallet's coin, and
 * which coin's wallets hold an asset. Assets are looked up by ticker and network, and an unknown
 * key fails the test at once.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { FeatureFlags } from '#/config/feature_flags';
import { CoinType } from '../coins/coin_type';
import { CuratedSwapAssets } from './curated_swap_assets';
import { SwapDirection } from './swap_direction';
import { SwapRoute } from './swap_route';
import { knownAsset } from './testing/known_asset';

afterEach(() => vi.restoreAllMocks());

test.each([
  ['ZANO:ZANO', 'BTCX:ZANO', CoinType.zano, 'native', 'offboard'],
  ['ZANO:ZANO', 'XMR:XMR', CoinType.zano, 'cross', 'offboard'],
  ['XMR:XMR', 'BTC:BTC', CoinType.monero, 'cross', 'offboard'],
  ['ETH:ETH', 'USDC:ETH', CoinType.ethereum, 'cross', 'offboard'],
  ['USDT:BSC', 'ETH:ETH', CoinType.ethereum, 'cross', 'onboard'],
  ['USDT:TRX', 'ETH:ETH', CoinType.ethereum, 'cross', 'onboard'],
] as const)('%s for %s in a wallet of %s', (from, to, coin, route, direction) => {
  expect(SwapRoute.routeFor(knownAsset(from), knownAsset(to), coin)).toBe(route);
  expect(SwapDirection.directionFor(knownAsset(from), coin)).toBe(direction);
});

test('whose wallets hold an asset', () => {
  const coins = ['USDT:ETH', 'USDT:TRX', 'BTCX:ZANO', 'DAI:ETH'].map((key) =>
    SwapRoute.walletCoinFor(knownAsset(key)),
  );
  // DAI:ETH gives null: on that network Ethereum's wallets count ETH, USDT and USDC as theirs,
  // nothing else.
  expect(coins).toEqual([CoinType.ethereum, CoinType.tron, CoinType.zano, null]);
  const strange = knownAsset('ZANO:ZANO').copyWith({ walletAsset: false });
  expect(SwapRoute.isWalletAsset(CoinType.zano, strange)).toBe(false);
});

test('each wallet holds what its swaps begin with', () => {
  // Collects the coins that break the rule, so that a failure names them.
  const others = CoinType.values.filter(
    (coin) => !SwapRoute.isWalletAsset(coin, CuratedSwapAssets.defaultFor(coin)),
  );
  expect(others).toEqual([]);
});

test('where swaps are not allowed, none stays within Zano', () => {
  vi.spyOn(FeatureFlags, 'enableSwap', 'get').mockReturnValue(false);
  // Even with both assets on Zano's network the swap goes to a provider, as `routeFor` needs the
  // flag for 'native'.
  expect(SwapRoute.routeFor(knownAsset('ZANO:ZANO'), knownAsset('TDUSD:ZANO'), CoinType.zano)).toBe('cross');
});
