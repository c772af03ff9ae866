/*
 * Checks assets as values: their stored form, their tie to a chain's coin, and the logos and
 * dollar worth derived from them. Most tests walk the full lists of verified assets and native
 * coins, so a new entry is covered as soon as it is listed.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { equals } from '#/toolkit/equality';
import { CoinType } from '../coins/coin_type';
import { Asset } from './asset';
import { assetFromJson } from './asset_from_json';
import { logoAssetOf, logoUrlOf } from './asset_logo';
import { isUsdStablecoin } from './is_usd_stablecoin';
import { nativeAsset } from './native_asset';
import { VerifiedAssets, verifiedAssets } from './verified_assets';

const tokenOn = (chain: string, ticker: string) =>
  new Asset({ id: `${chain}:x`, ticker, name: 'USD Coin', decimals: 6, chain });

test('assets survive storage, but for their dust threshold', () => {
  const all = [...verifiedAssets, ...CoinType.values.map(nativeAsset)];
  for (const asset of all) {
    // Goes through real JSON text, which would throw on a bigint; `toJSON` therefore leaves the
    // dust threshold out, and it comes back as 0n.
    const restored = assetFromJson(JSON.parse(JSON.stringify(asset)));
    expect(equals(restored, asset.copyWith({ dustAtomic: 0n }))).toBe(true);
    // Shows that `equals` can tell assets apart, without which the line above would prove nothing.
    expect(equals(restored, restored.copyWith({ name: 'Other' }))).toBe(false);
  }
  // Pins the exact text, including the order of the keys. Null fields such as `network` leave no
  // key behind.
  expect(JSON.stringify(VerifiedAssets.zano)).toBe(
    '{"id":"d6329b5b1f7c0805b5c345f4957554002a2f557845f64d7645dae0e051a6498a","ticker":"ZANO","name":"Zano","decimals":12,"chain":"zano"}',
  );
});

test('a record without a chain is of one of the first two', () => {
  // With no `chain` in the record it is derived from the id: `monero:native` gives monero, any
  // other id zano.
  const record = { ticker: 'T', name: 'N', decimals: 12 };
  expect(assetFromJson({ ...record, id: 'monero:native' }).chain).toBe('monero');
  expect(assetFromJson({ ...record, id: 'ab12' }).chain).toBe('zano');
});

// In turn: no record at all, a list, missing decimals, decimals as text, a fraction, and a
// contract that is a number. A contract may be absent, but not of the wrong type.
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
  // `chainCoin` goes by the name of the coin type, not by the prefix of an id, so `bitcoincash`
  // finds nothing although the coin's id begins with it.
  expect(tokenOn('bitcoincash', 'BCH').chainCoin).toBeNull();
  // Two assets sharing an id would collapse in the set. The number has to change along with the
  // list.
  expect(new Set(verifiedAssets.map(({ id }) => id)).size).toBe(18);
});

test('the app ships the logo of every asset that it knows', () => {
  const logos = [...verifiedAssets, ...CoinType.values.map(nativeAsset)].map(logoAssetOf);
  // Paths are relative to the directory the tests run in. Comparing the leftovers with an empty
  // list makes a failure show which logos are missing.
  expect(logos.filter((logo) => !logo || !existsSync(`assets${logo}`))).toEqual([]);
  const { btcx, tdUsd, usdtOnTron } = VerifiedAssets;
  expect([btcx, tdUsd, usdtOnTron].map(logoAssetOf)).toEqual([
    '/logos/btc.svg',
    '/logos/tdusd.svg',
    '/logos/usdt.svg',
  ]);
});

test('tokens have a logo on the network', () => {
  const { usdtOnTron, zano } = VerifiedAssets;
  // The host is left open because the environment can replace it.
  expect(logoUrlOf(usdtOnTron)).toMatch(
    /^https:\/\/[^/]+\/blockchains\/tron\/assets\/TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t\/logo\.png$/,
  );
  expect(logoUrlOf(usdtOnTron.copyWith({ contract: null }))).toBeNull();
  expect(logoUrlOf(usdtOnTron.copyWith({ network: null }))).toBeNull();
  expect(logoUrlOf(zano)).toBeNull();
});

test("a stranger's token with the name of a known one gets neither its logo nor its worth", () => {
  const { usdtOnEthereum, usdtOnTron, tdUsd, daix, ethx } = VerifiedAssets;
  for (const known of [usdtOnEthereum, usdtOnTron, tdUsd, daix]) {
    // Only the id differs, so whatever the copy loses was granted by id and not by ticker or name.
    const posing = known.copyWith({ id: `${known.chain}:stranger` });
    expect([isUsdStablecoin(known), isUsdStablecoin(posing), logoAssetOf(posing)]).toEqual([
      true,
      false,
      null,
    ]);
  }
  // Being verified is not enough to count as a dollar.
  expect(isUsdStablecoin(ethx)).toBe(false);
});
