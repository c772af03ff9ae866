/*
 * Checks the text that homeTotal gives for a table of small wallets. Each row lists assets with
 * whole units and perhaps a price, from which the test builds a home state with all of them
 * enabled. A null total is expected where a missing price would make the sum misleading.
 */
import { expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { WalletHomeState } from '../wallet_home_state';
import { homeTotal } from './home_total';

const { ethereum, tdUsd, usdtOnEthereum, zano } = VerifiedAssets;
/**
 * It is not one of the verified assets, so its missing price adds nothing instead of voiding the
 * total.
 */
const unknown = new Asset({ id: 'ethereum:0x1', ticker: 'FREE', name: 'Free coins', decimals: 0 });

/**
 * Units are whole coins, not atomic ones. Without a price the asset is left out of the price map.
 */
type Held = readonly [asset: Asset, units: bigint, price?: number];

// The rows with tdUsd give it no price and still expect a dollar for each unit. In the last row 2
// × 3,000 makes $6,000.00, and the 9 unpriced coins add nothing.
test.each<{ wallet: string; held: readonly Held[]; total: string | null }>([
  {
    wallet: 'an empty one',
    held: [
      [tdUsd, 0n],
      [zano, 0n],
    ],
    total: '$0.00',
  },
  {
    wallet: 'dollars alone',
    held: [
      [tdUsd, 5n],
      [zano, 0n],
    ],
    total: '$5.00',
  },
  {
    wallet: 'a coin without a price',
    held: [
      [tdUsd, 5n],
      [zano, 1n],
    ],
    total: null,
  },
  {
    wallet: 'a coin with its price',
    held: [
      [tdUsd, 5n],
      [zano, 1n, 2],
    ],
    total: '$7.00',
  },
  {
    wallet: "the chain's coin without a price, and a token with one",
    held: [
      [ethereum, 2n],
      [usdtOnEthereum, 25n, 1],
    ],
    total: null,
  },
  {
    wallet: "a known token without a price, and the chain's coin with one",
    held: [
      [ethereum, 2n, 3_000],
      [usdtOnEthereum, 25n],
    ],
    total: null,
  },
  {
    wallet: 'a token that nobody prices',
    held: [
      [ethereum, 2n, 3_000],
      [unknown, 9n],
    ],
    total: '$6,000.00',
  },
])('the total of $wallet is $total', ({ held, total }) => {
  const balances = held.map(([asset, units]) => {
    // Scales to atomic units: with 18 decimals, 2n becomes 2 × 10^18.
    const total = units * 10n ** BigInt(asset.decimals);
    return new AssetBalance({ asset, total, unlocked: total });
  });
  // The first asset of a row decides the coin, and with it which native asset must have a price,
  // so the order within a row matters.
  const home = WalletHomeState.empty.copyWith({
    coin: held[0]?.[0].chainCoin ?? CoinType.zano,
    balances: new Map(balances.map((balance) => [balance.asset.id, balance])),
    enabledAssetIds: new Set(balances.map(({ asset }) => asset.id)),
    usdPrices: new Map(held.flatMap(([{ id }, , price]) => (price === undefined ? [] : [[id, price]]))),
  });
  expect(homeTotal(home)).toBe(total);
});
