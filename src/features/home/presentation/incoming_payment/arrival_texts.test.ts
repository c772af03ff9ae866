/*
 * Checks the words and the bar segments that are derived from an arrival's progress. Most cases
 * start from a real coin and a number of confirmations, so they also depend on the thresholds and
 * block times of that coin. The wait cases build the progress by hand to reach the exact limits of
 * the rounding.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { ArrivalProgress } from '#/core/sync/arrival_progress';
import { arrivalTexts } from './arrival_texts';
import { confirmationSegments } from './confirmation_segments';

const { bitcoin, bitcoinCash, ethereum, monero, tron, zano } = CoinType;

test.each([
  [zano, 3, 'Confirming', 'Spendable in about 7 min. Until then it shows as pending.'],
  [monero, 3, 'Confirming', 'Spendable in about 14 min. Until then it shows as pending.'],
  [zano, 12, 'Ready to spend', 'Final after 10 confirmations.'],
  [
    bitcoin,
    0,
    'Confirming',
    'Spendable after 1 confirmation, in about 10 min. Final after 6, in about an hour.',
  ],
  [
    bitcoin,
    1,
    'Ready to spend',
    'You can spend it now. It becomes final after 5 more confirmations, in about 50 min.',
  ],
  [
    ethereum,
    11,
    'Ready to spend',
    'You can spend it now. It becomes final after 1 more confirmation, in under a minute.',
  ],
  [ethereum, 40, 'Fully confirmed', 'Final after 12 confirmations.'],
])('$name with %d confirmations: %s', (coin, confirmations, title, body) => {
  expect(arrivalTexts(ArrivalProgress.of(confirmations, coin))).toEqual({ title, body });
});

// Minutes round up before hours round to the nearest: 3541 seconds become 60 minutes and so an
// hour, while 89 minutes give 1 hour and 90 give 2.
test.each([
  [3540, 'in about 59 min'],
  [3541, 'in about an hour'],
  [89 * 60, 'in about an hour'],
  [90 * 60, 'in about 2 hours'],
])('%d seconds are "%s"', (secondsPerBlock, wait) => {
  // One block is left, so the wait is secondsPerBlock itself. Equal goals choose the body that
  // names only one wait.
  const progress = new ArrivalProgress({ confirmations: 0, spendableAt: 1, finalAt: 1, secondsPerBlock });
  expect(arrivalTexts(progress).body).toContain(`Spendable ${wait}.`);
});

test('each confirmation has a segment, apart from those after which the money can be spent', () => {
  // A space marks a segment set apart, ">" the next confirmation, and a digit how full the segment
  // is.
  const draw = (coin: CoinType, confirmations: number) =>
    confirmationSegments(ArrivalProgress.of(confirmations, coin))
      .map(({ filled, isNext, isApart }) => `${isApart ? ' ' : ''}${isNext ? '>' : filled}`)
      .join('');
  // Bitcoin is spendable at 1 and final at 6, so the gap follows the first segment.
  expect([draw(bitcoin, 0), draw(bitcoin, 3), draw(bitcoin, 9)]).toEqual(['> 00000', '1 11>00', '1 11111']);
  expect([draw(zano, 3), draw(bitcoinCash, 0)]).toEqual(['111>000000', '']);
});

test('where those would be too many, each goal has one as long as it takes', () => {
  // Tron's 19 confirmations split into 1 and 18. With 7 done, the second part has 7 - 1 = 6 of its
  // 18.
  const segments = confirmationSegments(ArrivalProgress.of(7, tron));
  expect(segments.map(({ span, filled }) => [span, filled])).toEqual([
    [1, 1],
    [18, 6 / 18],
  ]);
});
