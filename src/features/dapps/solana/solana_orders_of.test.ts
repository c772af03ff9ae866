/*
 * Checks which earlier costs count as like a new one, by feeding the orders that solanaOrdersOf
 * makes of two reviews into ApprovedPayments. The first review is added as approved, and the
 * second is only compared with it.
 */
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { ApprovedPayments } from '../frame/approved_payments';
import { newStopwatch } from '../testing/new_stopwatch';
import { solanaOrdersOf } from './solana_orders_of';

const call = { address: unusedSolanaAddress(), origin: 'https://shop.example' };

test.each([
  ['who trades twice within minutes reads nothing', true],
  ['who gets nothing from a program reads that they have paid before, whatever it takes now', false],
])('%s', (_, isTrade) => {
  const ordersOf = (amount: bigint) => {
    const sol = { amount, decimals: 9, mint: null, asset: null };
    // Anything received turns the order's kind from payment into trade.
    const receives = isTrade ? [{ ...sol, mint: unusedSolanaAddress() }] : [];
    const review = { sends: [sol], taken: [sol], payees: [], receives, approvals: [] };
    return solanaOrdersOf([{ review }], call);
  };
  const approved = new ApprovedPayments();
  approved.addAll(ordersOf(500_000_000n));
  // With 0.5 SOL before and 0.8 SOL now, the payment still matches although the amounts differ,
  // and the trade doesn't.
  expect(approved.hasLike(ordersOf(800_000_000n))).toBe(!isTrade);
});

test.each([
  ['who pays the same reads it, whatever a program takes beside it', [4n, 4n], [2n, 6n], true],
  [
    'who trades another amount reads nothing, though the fee for the site is the same',
    [4n, 9n],
    [2n, 2n],
    false,
  ],
])('%s', (_, dollars, fees, isTold) => {
  const mint = unusedSolanaAddress();
  const passTime = newStopwatch();
  const approved = new ApprovedPayments();
  const [first, second] = [0, 1].map((turn) => {
    // This makes 2,000,000 or 6,000,000 lamports. Both are below the 10,000,000 under which SOL
    // beside another asset is dropped as a fee, so only the token payment is left to compare.
    const fee = { amount: (fees[turn] ?? 0n) * 1_000_000n, decimals: 9, mint: null, asset: null };
    const payment = { amount: (dollars[turn] ?? 0n) * 1_000_000n, decimals: 6, mint, asset: null };
    const review = { sends: [fee, payment], taken: [fee], payees: [], receives: [], approvals: [] };
    return solanaOrdersOf([{ review }], call);
  });
  approved.addAll(first ?? []);
  passTime();
  expect(approved.hasLike(second ?? [])).toBe(isTold);
});
