/*
 * Tests where the cubit gets a balance from and when it asks for a price. A fake wallet holds two
 * assets, and a fake price source knows one and records the ids that it is asked for.
 */
import { expect, test } from 'vitest';
import type { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { NetworkException } from '#/core/error/exceptions';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { AssetDetailCubit } from './asset_detail_cubit';

const { zano, tdUsd, ethx } = VerifiedAssets;

function open({ id }: Asset, balance: AssetBalance | null = null) {
  const wallet = FakeLifecycleWallet.opened(CoinType.zano);
  // At 10 dollars apiece this comes to the 20 expected below: 2 whole coins of 12 decimals.
  wallet.setBalance(2_000_000_000_000n);
  wallet.setBalance(25_000n, tdUsd);
  const asked: string[] = [];
  const cubit = new AssetDetailCubit({
    assetId: id,
    balance,
    getBalances: new GetBalances(wallet, new AssetRegistry(new FakePreferences())),
    prices: {
      // Knows zano alone, whatever is asked, so ethx is asked for and still ends without a dollar
      // value.
      usdPrices: async (assets) => {
        asked.push(...assets.map(({ id }) => id));
        return new Map([[zano.id, 10]]);
      },
    },
  });
  return { wallet, asked, cubit };
}

// The dollar token gets its value without a question to the price source. The wallet does not list
// ethx, which counts as 0n because the read itself succeeded.
test.each<[Asset, bigint, number | null, readonly string[]]>([
  [zano, 2_000_000_000_000n, 20, [zano.id]],
  [tdUsd, 25_000n, 2.5, []],
  [ethx, 0n, null, [ethx.id]],
])('%s shows what the wallet holds of it', async (asset, total, usdValue, pricesAsked) => {
  const { asked, cubit } = open(asset);
  await cubit.load();
  expect(cubit.state).toMatchObject({ total, usdValue });
  expect(asked).toEqual(pricesAsked);
});

test('a balance that the page is given counts, and one that nobody knows is not zero', async () => {
  const given = open(zano, new AssetBalance({ asset: zano, total: 5_000_000_000_000n, unlocked: 0n }));
  await given.cubit.load();
  expect(given.cubit.state.usdValue).toBe(50);
  // A total that is already known makes load() skip the wallet.
  expect(given.wallet.calls).toEqual([]);

  const { wallet, cubit } = open(zano);
  wallet.failNext('getBalances', new NetworkException('no route'));
  await cubit.load();
  expect(cubit.state).toMatchObject({ total: null, usdValue: null });
});
