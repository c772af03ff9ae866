/*
 * Pins down the curated swap assets and what is derived from them: pickers of several wallets,
 * network chips, the assets by which amounts are written, and the fallbacks on Zano. The
 * expectations come from the real tables, so adding, removing or moving an asset can change them.
 * The logo check reads the disk and must run from the folder that holds `assets`.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { CuratedSwapAssets } from './curated_swap_assets';
import type { SwapAsset } from './swap_asset';
import { SwapAssetCatalog } from './swap_asset_catalog';
import { swapFormattingAsset } from './swap_formatting_asset';
import { swapPickerChips } from './swap_picker_chips';
import { knownAsset } from './testing/known_asset';

const keysOf = (assets: readonly SwapAsset[]) => assets.map(({ key }) => key);

test('each asset is there once, with a logo that the app ships', () => {
  const { all } = CuratedSwapAssets;
  // Nine on Zano, eleven in other wallets and 27 elsewhere make 47. Two assets with one key would
  // collapse in the set.
  expect(new Set(keysOf(all)).size).toBe(47);
  const logos = all.flatMap(({ logoAsset }) => logoAsset ?? []);
  expect(logos.filter((logo) => !existsSync(`assets${logo}`))).toEqual([]);
  // USDT is listed on three networks, so the ticker alone must find nothing.
  expect([knownAsset('usdt:eth').networkLabel, CuratedSwapAssets.byKey('USDT')]).toEqual(['ERC20', null]);
});

// Ethereum pins ETH, USDT, USDC and the two cross-chain assets of Zano: five. Where those two
// aren't pinned, as for Zcash, they end the list below, so TDUSD is last instead of DASH.
test.each([
  [CoinType.zano, 'ZANO:ZANO', 9, 'XMR:XMR', 'DASH:DASH'],
  [CoinType.monero, 'XMR:XMR', 3, 'BTC:BTC', 'DASH:DASH'],
  [CoinType.ethereum, 'ETH:ETH', 5, 'XMR:XMR', 'DASH:DASH'],
  [CoinType.tron, 'TRX:TRX', 4, 'XMR:XMR', 'DASH:DASH'],
  [CoinType.zcash, 'ZEC:ZEC', 1, 'XMR:XMR', 'TDUSD:ZANO'],
  [CoinType.solana, 'SOL:SOL', 2, 'XMR:XMR', 'TDUSD:ZANO'],
])('the picker of %s', (coin, own, pinnedCount, first, last) => {
  const pinned = CuratedSwapAssets.pinnedFor(coin);
  const items = CuratedSwapAssets.itemsFor(coin);
  expect([CuratedSwapAssets.defaultFor(coin).key, pinned[0]?.key, pinned.length]).toEqual([
    own,
    own,
    pinnedCount,
  ]);
  expect([items[0]?.key, items.at(-1)?.key]).toEqual([first, last]);
  expect(items.filter((item) => pinned.includes(item))).toEqual([]);
});

test.each([
  ['DAI:ETH', 'all stable eth'],
  ['ETH:ETH', 'all eth'],
  ['TDUSD:ZANO', 'all stable'],
  ['BNB:BSC', 'all bsc'],
  ['USDT:TRX', 'all stable trx'],
  ['TON:TON', 'all'],
])('%s is filtered by %s', (key, codes) => {
  const matching = swapPickerChips.filter((chip) => chip.matches(knownAsset(key)));
  expect(matching.map(({ code }) => code).join(' ')).toBe(codes);
});

// CBBTC:ETH has no asset id, so its key serves as one and it gets no chain.
test.each([
  ['BTCX:ZANO', SwapAssetCatalog.assetFor(knownAsset('BTCX:ZANO').assetId ?? '', 'btcx').id, 8, 'zano'],
  ['CBBTC:ETH', 'CBBTC:ETH', 18, null],
  ['USDT:TRX', 'tron:TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', 6, 'tron'],
  ['BCH:BCH', 'bitcoincash:native', 8, 'bitcoinCash'],
])('amounts of %s are written as those of %s', (key, id, decimals, chain) => {
  expect(swapFormattingAsset(knownAsset(key))).toMatchObject({ id, decimals, chain });
});

test('an asset on Zano that nobody knows has the chain’s usual places', () => {
  expect(SwapAssetCatalog.assetFor('ab', 'Odd')).toMatchObject({ name: 'Odd', decimals: 12, chain: 'zano' });
  expect(SwapAssetCatalog.nameFor('btcx')).toBe('Wrapped Bitcoin');
});
