/*
 * Writes payment links for Bitcoin and Bitcoin Cash, leaving out the amount when none can be made
 * from the text.
 */
import { exactAmount } from './exact_amount';
import { nearestAmount } from './nearest_amount';

/** BIP-21 */
export function buildBitcoinPaymentUri(address: string, amount: string): string {
  const nearest = nearestAmount(amount, 8);
  return `bitcoin:${address}${nearest === null ? '' : `?amount=${nearest}`}`;
}

/** The address brings its scheme along. */
export function buildBitcoinCashPaymentUri(address: string, amount: string): string {
  // In any case of letters, a scheme that is already there isn't added twice.
  const scheme = /^bitcoincash:/i.test(address) ? '' : 'bitcoincash:';
  // Digits past the eighth are cut off, not rounded: '0.123456789' becomes '0.12345678'.
  const exact = exactAmount(amount, 8);
  return scheme + address + (exact ? `?amount=${exact.text}` : '');
}
