/*
 * Checks the summary of locked funds: the order of portions, the text of the share, and progress
 * and waiting time as the clock runs on. Balances, transfers and prices go through
 * `computeLockedBalanceSummary` with Zano's settlement and one fixed sample time. The expected
 * numbers rest on 10 confirmations and blocks of 60 seconds.
 */
import { expect, test } from 'vitest';
import { AssetBalance } from '../assets/asset_balance';
import { nativeAsset } from '../assets/native_asset';
import { VerifiedAssets } from '../assets/verified_assets';
import { CoinType } from '../coins/coin_type';
import { WalletTransfer } from '../wallet/wallet_transfer';
import { computeLockedBalanceSummary } from './compute_locked_balance_summary';
import { AssetPortion } from './locked_balance_summary';
import { settlementOf } from './settlement_of';
import { slowestPendingTransfer } from './slowest_pending_transfer';

const zano = nativeAsset(CoinType.zano);
const { tdUsd, ethx } = VerifiedAssets;
const oneZano = 10n ** 12n;
/**
 * Read as local time, which changes nothing: the tests use only distances from it.
 */
const sampledAt = new Date('2026-01-01T12:00:00');

function after(seconds: number): Date {
  return new Date(sampledAt.getTime() + seconds * 1000);
}

function transfer(txId: string, confirmations: number): WalletTransfer {
  return new WalletTransfer({
    txId,
    confirmations,
    assetId: '',
    amount: 1n,
    incoming: true,
    timestamp: sampledAt,
  });
}

/**
 * By default one coin is wholly locked, so there is a summary, and tests about time need to give
 * only transfers.
 */
function summaryOf({
  balances = [new AssetBalance({ asset: zano, total: oneZano, unlocked: 0n })],
  transfers = [] as WalletTransfer[],
  prices = new Map<string, number>(),
}) {
  const settlement = settlementOf(CoinType.zano);
  return computeLockedBalanceSummary({ balances, transfers, prices, settlement, sampledAt });
}

test('portions are listed by their dollar value, the dollar token at one dollar', () => {
  const summary = summaryOf({
    balances: [
      new AssetBalance({ asset: ethx, total: 9n, unlocked: 4n }),
      new AssetBalance({ asset: zano, total: 3n * oneZano, unlocked: oneZano }),
      new AssetBalance({ asset: tdUsd, total: 50_0000n, unlocked: 0n }),
    ],
    prices: new Map([[zano.id, 10]]),
  });
  expect(summary?.locked).toEqual([
    new AssetPortion({ asset: tdUsd, amount: 50_0000n }),
    new AssetPortion({ asset: zano, amount: 2n * oneZano }),
    new AssetPortion({ asset: ethx, amount: 5n }),
  ]);
  expect(summary?.unlocked).toEqual([
    new AssetPortion({ asset: zano, amount: oneZano }),
    new AssetPortion({ asset: ethx, amount: 4n }),
  ]);
  // 50 dollars of the token and 2 * 10 of Zano are locked, out of 50 + 3 * 10: 70 / 80 is 87.5%,
  // rounded up. The asset without a price counts for nothing.
  expect(summary?.lockedShareText).toBe('88%');
});

test('there is no summary when nothing is locked', () => {
  const balances = [new AssetBalance({ asset: zano, total: oneZano, unlocked: oneZano })];
  expect(summaryOf({ balances })).toBeNull();
});

test.each([
  [1000n, '100%'],
  [996n, '99%'],
  [994n, '99%'],
  [12n, '1%'],
  [4n, '<1%'],
])('%d thousandths locked are shown as %s', (locked, text) => {
  const balances = [new AssetBalance({ asset: zano, total: 1000n, unlocked: 1000n - locked })];
  expect(summaryOf({ balances, prices: new Map([[zano.id, 2]]) })?.lockedShareText).toBe(text);
  // The same funds without prices: there is a summary, but no share can be told.
  expect(summaryOf({ balances })?.lockedShareText).toBe('');
});

test('the slowest transfer sets the progress, and an overdue block never counts as done', () => {
  const summary = summaryOf({ transfers: [transfer('a', 9), transfer('b', 7), transfer('c', 10)] });
  // Of 10 confirmations 'a' lacks 1, 'b' lacks 3 and 'c' none, so two are pending and 'b' decides.
  expect(summary?.sample).toMatchObject({ blocksMissing: 3, pendingCount: 2 });
  // A clock before the sample time counts as no time passed: 7 of 10 blocks.
  expect(summary?.progressAt(after(-60))).toBeCloseTo(0.7);
  // Half a block's time has passed: 7.5 / 10.
  expect(summary?.progressAt(after(30))).toBeCloseTo(0.75);
  // Ten minutes would be ten blocks, but the current one counts for 0.9 at most: 7.9 / 10.
  expect(summary?.progressAt(after(600))).toBeCloseTo(0.79);
});

// Two blocks take 120 s. After 30 s, 90 are left, and 1.5 minutes round to 2; after 60 s exactly
// one minute is left, which still counts as minutes; after 119.5 s half a second remains, so only
// 120 s is 'imminent'.
test.each([
  [-500, 'minutes', 2],
  [30, 'minutes', 2],
  [60, 'minutes', 1],
  [61, 'underMinute', 0],
  [119.5, 'underMinute', 0],
  [120, 'imminent', 0],
])('two missing blocks of a minute, %d s later: %s %d', (seconds, kind, minutes) => {
  const summary = summaryOf({ transfers: [transfer('a', 8)] });
  expect(summary?.etaAt(after(seconds))).toEqual({ kind, minutes });
});

test('without a pending transfer nothing is said about the time', () => {
  const summary = summaryOf({ transfers: [transfer('a', 10)] });
  // The balance is locked, so a summary exists, but a transfer with all 10 confirmations leaves
  // its sample null.
  expect([summary?.progressAt(after(60)), summary?.etaAt(after(60))]).toEqual([0, null]);
});

test('of equally slow transfers the first id counts', () => {
  const transfers = [transfer('a', 5), transfer('c', 2), transfer('b', 2)];
  expect(slowestPendingTransfer(transfers, 10)).toEqual({ txId: 'b', confirmations: 2 });
  // With a goal of 2 none of them lacks a confirmation.
  expect(slowestPendingTransfer(transfers, 2)).toBeNull();
});
