/*
 * Runs `checkOrderDeposit` over a shared table of orders, all judged at the table's one `now`.
 */
import { expect, test } from 'vitest';
import vectors from '../../testing/swap_amounts.json';
import { checkOrderDeposit } from './check_order_deposit';

test.each(vectors.orders)('$amount for $reviewed until $expiresAt: $answer', (row) => {
  const { amount, answer, asks, decimals, expiresAt = null, reviewed, sends } = row;
  const order = { amount: amount === undefined ? null : BigInt(amount), expiresAt };
  const check = checkOrderDeposit({ decimals, now: vectors.now, order, reviewed: BigInt(reviewed) });
  // "tooLate" carries no amount; for other answers `sends` wins over `asks` as the expected one.
  expect(check).toEqual({
    kind: answer,
    ...(answer !== 'tooLate' && { amount: BigInt(sends ?? asks ?? '') }),
  });
});
