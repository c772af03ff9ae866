import type { PaymentRequest } from '#/core/payment_links/payment_request';
import type { PrivatePayPayout } from './private_pay_payout';
import { type PrivatePayResolution, PrivatePayTarget, refused } from './private_pay_resolution';

type AskedAmount = Pick<PaymentRequest, 'amount' | 'atomicAmount'>;

/** A payout of null is one that the bridge doesn't make. */
export function targetOf(
  payout: PrivatePayPayout | null,
  address: string,
  asked: AskedAmount,
): PrivatePayResolution {
  if (!payout) {
    return refused('unsupportedToken');
  }
  const amount = amountOf(asked, payout);
  // No amount that was typed for somebody else may take the place of one that can't be read.
  return amount === 'unreadable'
    ? refused('unsupportedRequest')
    : new PrivatePayTarget({ address, network: payout.network, payout, amount: amount || null });
}

function amountOf(
  { amount, atomicAmount }: AskedAmount,
  payout: PrivatePayPayout,
): bigint | null | 'unreadable' {
  if (atomicAmount !== null) {
    return /^\d+$/.test(atomicAmount) ? payout.amountFromTokenUnits(BigInt(atomicAmount)) : 'unreadable';
  }
  return amount === null ? null : (payout.amountFromDecimal(amount) ?? 'unreadable');
}
