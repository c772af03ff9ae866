import { AppConstants } from '#/config/app_constants';
import { canonicalBitcoinCashAddress } from '../address/codecs/canonical_bitcoin_cash_address';
import { isValidSolanaAddress } from '../address/codecs/is_valid_solana_address';
import type { CoinName, CoinType } from '../coins/coin_type';

/** Standard addresses only: one with a payment id in it belongs to a single payment. */
export const kZanoAddressPattern = /^Zx[1-9A-HJ-NP-Za-km-z]{90,120}$/;

export const kContactAddressPatterns: Readonly<Record<CoinName, RegExp>> = {
  ...AppConstants.addressPatterns,
  zano: kZanoAddressPattern,
};

/** What a look at the form doesn't tell. Null: the form is enough. */
const checks: Readonly<Record<CoinName, ((address: string) => boolean) | null>> = {
  zano: null,
  monero: null,
  bitcoin: null,
  ethereum: null,
  zcash: null,
  tron: null,
  bitcoinCash: (address) => canonicalBitcoinCashAddress(address) !== null,
  solana: isValidSolanaAddress,
};

/** Whether the trimmed text can be saved as an address of the coin. */
export function isContactAddress(address: string, coin: CoinType): boolean {
  return kContactAddressPatterns[coin.name].test(address) && (checks[coin.name]?.(address) ?? true);
}
