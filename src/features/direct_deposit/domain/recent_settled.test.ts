/*
 * Checks the filter, the order and the limit of recentSettled on small made-up swaps, compared by
 * id.
 */
import { expect, test } from 'vitest';
import { DirectDepositSwap } from './direct_deposit_profile';
import { recentSettled } from './recent_settled';

/**
 * createdAt follows updatedAt unless it is given, so one number sets both.
 */
const swap = (id: string, status = 'completed', updatedAt: number | null = null, createdAt = updatedAt) =>
  new DirectDepositSwap({
    id,
    status,
    settlementTxHash: null,
    fromAsset: null,
    fromAmount: null,
    toAmount: null,
    createdAt,
    updatedAt,
  });
const idsOf = (...swaps: readonly DirectDepositSwap[]) => recentSettled(swaps).map(({ id }) => id);

test('only what was paid out shows, each once and the newest first', () => {
  const others = [swap('a', 'refund_completed'), swap('b', 'pending'), swap('c', ''), swap('')];
  // The first "new" has time 9 and stays, its repeat is dropped, and "old" has no time and goes
  // last.
  expect(idsOf(...others, swap('old', 'Paid'), swap('new', 'SETTLED', 9), swap('new', 'done', 1))).toEqual([
    'new',
    'old',
  ]);
  // Eight go in and the six latest come out.
  const many = [4, 8, 1, 7, 2, 6, 3, 5].map((time) => swap(`${time}`, 'done', time));
  expect(idsOf(...many)).toEqual(['8', '7', '6', '5', '4', '3']);
});
