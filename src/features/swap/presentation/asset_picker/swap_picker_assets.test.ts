/*
 * Runs SwapPickerAssets with a coin, an opposite asset and a small catalogue, and compares the
 * resulting list as plain strings. keysOf does the building and flattening, so titles and asset
 * keys stand in one array and their order is tested along with their presence.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { SwapAsset } from '#/core/swaps/swap_asset';
import { swapPickerChips } from '#/core/swaps/swap_picker_chips';
import { SwapPickerAssets } from './swap_picker_assets';

const known = (key: string) => CuratedSwapAssets.byKey(key) ?? CuratedSwapAssets.defaultFor(CoinType.zano);
const stranger = (ticker: string, network: string) =>
  new SwapAsset({ ticker, network, name: `${ticker} coin`, networkLabel: network, decimals: 18 });
/**
 * USDT on TRX is curated too, so this copy has to be dropped as a duplicate; only PEPE is new,
 * which puts it at the very end.
 */
const catalogue = [stranger('USDT', 'TRX'), stranger('PEPE', 'ETH')];

function keysOf(opposite: string, { query = '', chip = 'all', coin = CoinType.monero } = {}) {
  const found = swapPickerChips.find(({ code }) => code === chip) ?? swapPickerChips[0];
  const assets = new SwapPickerAssets({ coin, opposite: known(opposite), catalogue });
  return (
    found &&
    assets.find({ query, chip: found }).map((entry) => (entry instanceof SwapAsset ? entry.key : entry))
  );
}

test('each asset is listed once, those of the wallet first, and never the one on the other side', () => {
  const keys = keysOf('XMR:XMR') ?? [];
  expect(keys.slice(0, 4)).toEqual(['Your assets', 'ZANO:ZANO', 'TDUSD:ZANO', 'All assets']);
  expect(keys).not.toContain('XMR:XMR');
  expect(new Set(keys).size).toBe(keys.length);
  expect(keys.at(-1)).toBe('PEPE:ETH');
});

test('opposite an asset that the wallet can’t hold stands only what it holds', () => {
  expect(keysOf('BTC:BTC')).toEqual(['Your assets', 'XMR:XMR']);
});

// The word "tether" is in neither the ticker nor the name "USDT coin", so USDT:TRX is found here
// through its curated entry. A title without matches disappears too, hence the empty list.
test.each([
  [{ query: 'tether' }, ['All assets', 'USDT:ETH', 'USDT:TRX', 'USDT:BSC']],
  [{ query: 'USDT', chip: 'trx' }, ['All assets', 'USDT:TRX']],
  [{ query: 'pepe' }, ['All assets', 'PEPE:ETH']],
  [{ query: 'nothing like this' }, []],
])('%j finds %j', (filter, keys) => {
  expect(keysOf('XMR:XMR', filter)).toEqual(keys);
});
