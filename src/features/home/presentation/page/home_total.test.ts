import { expect, test } from 'vitest';
import { AssetBalance } from '#/core/assets/asset_balance';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { WalletHomeState } from '../wallet_home_state';
import { homeTotal } from './home_total';

const { tdUsd, zano } = VerifiedAssets;

test.each([
  { case: 'an empty wallet', dollars: 0n, coins: 0n, total: '$0.00' },
  { case: 'dollars alone', dollars: 5n, coins: 0n, total: '$5.00' },
  { case: 'a coin', dollars: 5n, coins: 1n, total: null },
  { case: 'a coin with its price', dollars: 5n, coins: 1n, price: 2, total: '$7.00' },
])('the total of $case is $total', ({ dollars, coins, price, total }) => {
  const balances = [
    [tdUsd, dollars],
    [zano, coins],
  ] as const;
  const home = WalletHomeState.empty.copyWith({
    balances: new Map(
      balances.map(([asset, units]) => {
        const total = units * 10n ** BigInt(asset.decimals);
        return [asset.id, new AssetBalance({ asset, total, unlocked: total })];
      }),
    ),
    usdPrices: new Map(price === undefined ? [] : [[zano.id, price]]),
  });
  expect(homeTotal(home)).toBe(total);
});
