export { canonicalBitcoinCashAddress as canonical } from '../codecs/canonical_bitcoin_cash_address';
