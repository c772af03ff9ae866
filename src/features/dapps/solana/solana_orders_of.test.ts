import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { ApprovedPayments } from '../frame/approved_payments';
import { solanaOrdersOf } from './solana_orders_of';

const call = { address: unusedSolanaAddress(), origin: 'https://shop.example' };

test.each([
  ['who trades twice within minutes reads nothing', true],
  ['who gets nothing from a program reads that they have paid before, whatever it takes now', false],
])('%s', (_, isTrade) => {
  const ordersOf = (amount: bigint) => {
    const sol = { amount, decimals: 9, mint: null, asset: null };
    const receives = isTrade ? [{ ...sol, mint: unusedSolanaAddress() }] : [];
    const review = { sends: [sol], taken: [sol], payees: [], receives, approvals: [] };
    return solanaOrdersOf([{ review }], call);
  };
  const approved = new ApprovedPayments();
  approved.addAll(ordersOf(500_000_000n));
  expect(approved.hasLike(ordersOf(800_000_000n))).toBe(!isTrade);
});
