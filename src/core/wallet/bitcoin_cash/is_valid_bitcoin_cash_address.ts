import { canonicalBitcoinCashAddress } from './canonical_bitcoin_cash_address';

export function isValidBitcoinCashAddress(text: string): boolean {
  return canonicalBitcoinCashAddress(text) !== null;
}
