import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { arrivalTexts } from './arrival_texts';

const { bitcoin, bitcoinCash, solana, zcash } = CoinType;

test.each([
  [zcash, 'slow', '~2 min', 'arrives in about 2 min'],
  [bitcoinCash, 'normal', '~10 min', 'arrives in about 10 min'],
  [solana, 'normal', 'under 1 min', 'arrives in under a minute'],
  [bitcoin, 'fast', '~20 min', 'arrives in about 20 min'],
  [bitcoin, 'normal', '~1 hr', 'arrives in about an hour'],
  [bitcoin, 'slow', '~4 hr', 'arrives in about 4 hours'],
] as const)('$name, $1: $2', (coin, speed, short, spoken) => {
  expect(arrivalTexts(coin, speed)).toEqual({ short, spoken });
});
