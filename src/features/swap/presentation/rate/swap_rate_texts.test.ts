/*
 * Checks the texts for rates and fees against a sample swap, mostly at the points where a text
 * appears, vanishes or gains a part. Each case changes a copy of the sample state, so none depends
 * on another.
 */
import { expect, test } from 'vitest';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { sampleQuote, sampleSwapState } from '../../testing/sample_swap_state';
import { bridgeFeeShareText, depositFeeText, marketRateText, quotedRateText } from './swap_rate_texts';

const eth = nativeAsset(CoinType.ethereum).id;
const dollars = CuratedSwapAssets.byKey('TDUSD:ZANO');

test('the rate is that of the quote, and without one that of the market', () => {
  const quoted = sampleSwapState();
  expect(quotedRateText(quoted)).toBe('1 ETH ≈ 0.002 BTC');
  // Only ETH has a price in this map, so the pair with BTC has no market rate, and without quotes
  // there is no quoted one either. The dollar asset gets its rate without an entry here: 4000 / 1
  // = 4000.
  const unpriced = quoted.copyWith({ quotes: [], usdPrices: new Map([[eth, 4000]]) });
  expect([quotedRateText(unpriced), marketRateText(unpriced)]).toEqual([null, null]);
  expect(marketRateText(unpriced.copyWith({ to: dollars ?? unpriced.to }))).toBe('1 ETH ≈ 4000 tdUSD');
});

// The limit is inclusive: 0.01 is the smallest share that gets a text, and 0.0099 gets none.
test.each([
  [null, null],
  [0.0099, null],
  [0.01, '1%'],
  [0.015, '1.5%'],
])('a bridge fee of %s reads %s', (share, text) => {
  expect(bridgeFeeShareText(share)).toBe(text);
});

test.each<[prices: number[], fee: bigint, text: string | null]>([
  [[], 0n, null],
  [[], 10n ** 16n, 'Plus about 0.1 ETH in network fees'],
  [[4000], 10n ** 16n, 'Plus about 0.1 ETH ($40.00) in network fees'],
  [[4000], 10n ** 17n, 'Plus about 0.1 ETH ($400.00) in network fees, 10% of this swap'],
])('%#: the deposit fee reads %s', ([price], depositFee, text) => {
  // An empty price list leaves price undefined and the map empty, which is the case without
  // dollars in the text.
  const state = sampleSwapState(CoinType.ethereum, {
    quotes: [sampleQuote.copyWith({ depositFee })],
    usdPrices: new Map(price ? [[eth, price]] : []),
  });
  expect(depositFeeText(state)).toBe(text);
});
