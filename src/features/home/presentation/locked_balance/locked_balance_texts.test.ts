/*
 * Checks the wording of a locked balance, mostly by comparing whole arrays of lines. Summaries
 * come from a shared sample that a test changes through options or copyWith, and linesOf turns one
 * into plain lines at a chosen moment. That moment is passed in and counted from one fixed date,
 * so the estimates don't depend on when the tests run.
 */
import { expect, test } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import {
  AssetPortion,
  type LockedBalanceSummary,
  PendingUnlockSample,
} from '#/core/sync/locked_balance_summary';
import { sampleLockedBalance } from '../../testing/sample_locked_balance';
import { lockedBalanceLines } from './locked_balance_texts';

const second = 1_000;
const readAt = new Date(2026, 4, 1);

/** The amounts' isolation from each other, and where their lines break, is not to be read. */
function linesOf(summary: LockedBalanceSummary, passed = 0, hideAmounts = false): readonly string[] {
  const now = new Date(readAt.getTime() + passed);
  return lockedBalanceLines(summary, hideAmounts, now).map((line) =>
    line.replace(/[\u2068\u2069]/g, '').replaceAll('\u00a0', ' '),
  );
}

function pending(coin: CoinType, blocksMissing: number): LockedBalanceSummary {
  // The sample is as old as readAt, so the time passed to linesOf is also its age.
  const sample = new PendingUnlockSample({ blocksMissing, pendingCount: 1, since: readAt });
  return sampleLockedBalance(coin).copyWith({ sample });
}

// 7 missing blocks are told as 7 minutes, or 420 s: after 390 s there are 30 s left, after 420 s
// none. The confirmations stay at 3, since time alone changes the estimate but not the sample.
test.each([
  [0, 'Unlocks in ~7 min'],
  [390 * second, 'Unlocks in under a minute'],
  [420 * second, 'Unlocks any moment now'],
])('a payment with 3 of 10 confirmations, %s ms after it was read', (passed, eta) => {
  expect(linesOf(pending(CoinType.zano, 7), passed)).toEqual([
    'Available to send now',
    '21.25 ZANO',
    '12.5 ZANO locked',
    eta,
    '3 of 10 confirmations',
  ]);
});

test('where one confirmation is enough, they are not counted', () => {
  // The first three lines are the heading and the two amounts. An array with one entry left shows
  // that no confirmations follow the estimate.
  expect(linesOf(pending(CoinType.bitcoin, 1)).slice(3)).toEqual(['Unlocks in ~10 min']);
});

test('hidden amounts stay hidden', () => {
  const lines = linesOf(sampleLockedBalance(CoinType.zano, { explained: false }), 0, true);
  expect(lines).toEqual(['Available to send now', '••••••', '•••••• locked']);
});

test('more than two assets are counted', () => {
  const summary = sampleLockedBalance(CoinType.zano, {
    locked: 1_234.56789,
    unlocked: 0,
    tokens: 3,
    explained: false,
  });
  // Four portions are locked, the coin and three tokens: two are written out and 4 - 2 = 2 are
  // counted. 1,234.56789 is rounded to four decimals.
  expect(linesOf(summary).slice(1)).toEqual([
    'Nothing available yet',
    '1,234.5679 ZANO · 1,234.5679 tdUSD +2 more locked',
  ]);
});

test("a token's own text can neither break the line nor turn the next amount around", () => {
  const asset = new Asset({
    id: 'ethereum:0x1',
    ticker: '\u202eאבג\nTOKEN THAT WANTS ROOM',
    name: '',
    decimals: 0,
    chain: 'ethereum',
  });
  const portion = new AssetPortion({ asset, amount: 5n });
  const summary = sampleLockedBalance(CoinType.ethereum).copyWith({ unlocked: [portion, portion] });
  // Read without linesOf, which would strip the very marks that are checked here.
  const [, available = ''] = lockedBalanceLines(summary, false, readAt);
  expect(available).toMatch(
    /^5\u00a0\u2068[^\u2069\n]{16}\u2069\u00a0· 5\u00a0\u2068[^\u2069\n]{16}\u2069$/u,
  );
});
