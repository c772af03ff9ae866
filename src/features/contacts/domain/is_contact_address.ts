import { AppConstants } from '#/config/app_constants';
import type { CoinName, CoinType } from '#/core/coins/coin_type';
import { canonicalBitcoinCashAddress } from '#/core/wallet/bitcoin_cash/canonical_bitcoin_cash_address';
import { isValidSolanaAddress } from '#/core/wallet/solana/is_valid_solana_address';

/** Standard addresses only: one with a payment id in it belongs to a single payment. */
export const kZanoAddressPattern = /^Zx[1-9A-HJ-NP-Za-km-z]{90,120}$/;

export const kContactAddressPatterns: Readonly<Record<CoinName, RegExp>> = {
  ...AppConstants.addressPatterns,
  zano: kZanoAddressPattern,
};

/** What a look at the form doesn't tell. */
const checks: Partial<Record<CoinName, (address: string) => boolean>> = {
  bitcoinCash: (address) => canonicalBitcoinCashAddress(address) !== null,
  solana: isValidSolanaAddress,
};

/** Whether the trimmed text can be saved as an address of the coin. */
export function isContactAddress(address: string, coin: CoinType): boolean {
  return kContactAddressPatterns[coin.name].test(address) && (checks[coin.name]?.(address) ?? true);
}
