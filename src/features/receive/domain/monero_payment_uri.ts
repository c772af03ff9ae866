/*
 * Writes the `monero:` URI, whose `tx_amount` counts whole coins, rounded to 12 decimals.
 */
import { nearestAmount } from './nearest_amount';

export function buildMoneroPaymentUri(address: string, amount: string): string {
  const nearest = nearestAmount(amount, 12);
  return `monero:${address}${nearest === null ? '' : `?tx_amount=${nearest}`}`;
}
