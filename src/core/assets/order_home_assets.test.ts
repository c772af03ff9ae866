/*
 * Puts the same nine balances in home order twice, first without and then with an order of the
 * user.
 */
import { expect, test } from 'vitest';
import { Asset } from './asset';
import { AssetBalance } from './asset_balance';
import { orderHomeAssets } from './order_home_assets';
import { VerifiedAssets } from './verified_assets';

const { tdUsd, zano } = VerifiedAssets;

function balanceOf(asset: Asset, units: number): AssetBalance {
  const total = BigInt(units) * 10n ** BigInt(asset.decimals);
  return new AssetBalance({ asset, total, unlocked: total });
}

const tokenOf = (ticker: string, units = 1) =>
  balanceOf(new Asset({ id: ticker, ticker, name: ticker, decimals: 6 }), units);

const prices = new Map([
  [zano.id, 10],
  ['cheap', 1],
  ['Dear', 100],
  ['new', 50],
  ['none', 5],
]);

// First case: tdUSD and ZANO are both worth 10, so their rank decides; 'none' is worth 0 and
// precedes the unpriced ones, which count as -1. Second case: tdUSD, gamma, cheap keep their
// stored order, and each other balance goes before the first one worth less, so 'none' lands
// before gamma.
test.each([
  ['by value, unknown prices last', [], 'Dear new tdUSD ZANO cheap none alpha Beta gamma'],
  [
    'as the user arranged them',
    [tdUsd.id, 'gone', 'gamma', 'cheap', 'gamma'],
    'Dear new tdUSD ZANO none gamma cheap alpha Beta',
  ],
])('%s', (_, order, expected) => {
  const balances = [
    tokenOf('gamma'),
    tokenOf('none', 0),
    tokenOf('Beta'),
    tokenOf('cheap'),
    tokenOf('alpha'),
    balanceOf(zano, 1),
    balanceOf(tdUsd, 10),
    tokenOf('new'),
    tokenOf('Dear'),
  ];
  const tickers = orderHomeAssets(order, prices, balances).map(({ asset }) => asset.ticker);
  expect(tickers.join(' ')).toBe(expected);
});
