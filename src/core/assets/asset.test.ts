import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { equals } from '#/toolkit/equality';
import { CoinType } from '../coins/coin_type';
import { Asset } from './asset';
import { assetFromJson } from './asset_from_json';
import { nativeAsset } from './native_asset';
import { VerifiedAssets, verifiedAssets } from './verified_assets';

const tokenOn = (chain: string, ticker: string) =>
  new Asset({ id: `${chain}:x`, ticker, name: 'USD Coin', decimals: 6, chain });

test('assets survive storage, but for their dust threshold', () => {
  const all = [...verifiedAssets, ...CoinType.values.map(nativeAsset)];
  for (const asset of all) {
    const restored = assetFromJson(JSON.parse(JSON.stringify(asset)));
    expect(equals(restored, asset.copyWith({ dustAtomic: 0n }))).toBe(true);
    expect(equals(restored, restored.copyWith({ name: 'Other' }))).toBe(false);
  }
  expect(JSON.stringify(VerifiedAssets.zano)).toBe(
    '{"id":"d6329b5b1f7c0805b5c345f4957554002a2f557845f64d7645dae0e051a6498a","ticker":"ZANO","name":"Zano","decimals":12,"chain":"zano"}',
  );
});

test('a record without a chain is of one of the first two', () => {
  const record = { ticker: 'T', name: 'N', decimals: 12 };
  expect(assetFromJson({ ...record, id: 'monero:native' }).chain).toBe('monero');
  expect(assetFromJson({ ...record, id: 'ab12' }).chain).toBe('zano');
});

test.each([
  [null],
  [[]],
  [{ id: 'a', ticker: 'T', name: 'N' }],
  [{ id: 'a', ticker: 'T', name: 'N', decimals: '6' }],
  [{ id: 'a', ticker: 'T', name: 'N', decimals: 0.5 }],
  [{ id: 'a', ticker: 'T', name: 'N', decimals: 6, contract: 7 }],
])('%o is no asset', (json) => {
  expect(() => assetFromJson(json)).toThrow(expect.objectContaining({ name: 'FormatException' }));
});

test('every chain has its own coin, under an id of its own', () => {
  expect(CoinType.values.map((coin) => nativeAsset(coin).chainCoin)).toEqual(CoinType.values);
  expect(nativeAsset(CoinType.bitcoinCash).id).toBe('bitcoincash:native');
  expect(tokenOn('bitcoincash', 'BCH').chainCoin).toBeNull();
  expect(new Set(verifiedAssets.map(({ id }) => id)).size).toBe(18);
});

test.each([
  [VerifiedAssets.tdUsd, '/logos/tdusd.svg'],
  [VerifiedAssets.usdtOnEthereum, '/logos/usdt.svg'],
  [nativeAsset(CoinType.bitcoinCash), '/logos/bch.svg'],
  [tokenOn('bitcoin', 'ANY'), '/logos/btc.svg'],
  [tokenOn('zano', 'usdc'), '/logos/usdc.svg'],
  [tokenOn('ethereum', 'SHIB'), null],
])('the shipped logo of %s', (asset, path) => {
  expect(asset.logoAsset).toBe(path);
});

test('the app ships the logo of every asset that it knows', () => {
  const logos = [...verifiedAssets, ...CoinType.values.map(nativeAsset)].map(({ logoAsset }) => logoAsset);
  expect(logos.filter((logo) => !logo || !existsSync(`assets${logo}`))).toEqual([]);
});

test('tokens have a logo on the network', () => {
  const { usdtOnTron, zano } = VerifiedAssets;
  expect(usdtOnTron.logoUrl).toMatch(
    /^https:\/\/[^/]+\/blockchains\/tron\/assets\/TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t\/logo\.png$/,
  );
  expect(usdtOnTron.copyWith({ contract: null }).logoUrl).toBeNull();
  expect(usdtOnTron.copyWith({ network: null }).logoUrl).toBeNull();
  expect(zano.logoUrl).toBeNull();
});

test('dollar tokens are known by their ticker, not by their name', () => {
  expect(VerifiedAssets.tdUsd.isUsdStablecoin).toBe(true);
  expect(tokenOn('zano', 'usdc').isUsdStablecoin).toBe(true);
  expect(tokenOn('ethereum', 'COIN').isUsdStablecoin).toBe(false);
});
