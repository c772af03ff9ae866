import { afterEach, expect, test } from 'vitest';
import { dollarTokenAssetId } from '#/config/deployment';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../coins/coin_type';
import { Asset } from './asset';
import { assetForId } from './asset_for_id';
import { AssetRegistry, assetRegistryToken } from './asset_registry';
import { nativeAsset } from './native_asset';
import { VerifiedAssets } from './verified_assets';

const token = new Asset({ id: 'solana:abc', ticker: 'ABC', name: 'Abc', decimals: 3, chain: 'solana' });

// The locator is shared by all tests here. Emptying it also means that the last test runs with no
// registry registered, which `assetForId` has to bear.
afterEach(() => sl.reset());

test('built-in assets stay what they are, whatever a wallet reports; others are as reported', () => {
  const registry = new AssetRegistry(new FakePreferences());
  // Two of the three carry ids of verified assets with altered details, which must not show up
  // below.
  registry.learn([
    token,
    VerifiedAssets.tdUsd.copyWith({ decimals: 8 }),
    VerifiedAssets.zano.copyWith({ ticker: 'X' }),
  ]);
  sl.registerSingleton(assetRegistryToken, registry);

  expect(assetForId('')).toBe(VerifiedAssets.zano);
  expect(assetForId(dollarTokenAssetId)).toBe(VerifiedAssets.tdUsd);
  expect(CoinType.values.map((coin) => assetForId(nativeAsset(coin).id))).toEqual(
    CoinType.values.map(nativeAsset),
  );
  expect(assetForId(token.id)).toEqual(token);
});

test('an asset that nobody knows shows the beginning of its id', () => {
  // The limit lies between these two: 13 characters are shown whole, while 14 are cut to the first
  // six and an ellipsis.
  expect(assetForId('0123456789abc').ticker).toBe('0123456789abc');
  expect(assetForId('0123456789abcd')).toMatchObject({
    ticker: '012345…',
    name: '',
    decimals: 12,
    chain: null,
  });
});
