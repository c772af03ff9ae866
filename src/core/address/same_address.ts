import type { CoinName, CoinType } from '../coins/coin_type';

const normalise: Partial<Record<CoinName, (address: string) => string>> = {
  // The capitals are a checksum.
  ethereum: (address) => address.toLowerCase(),
  bitcoinCash: (address) =>
    `bitcoincash:${address
      .trim()
      .toLowerCase()
      .replace(/^bitcoincash:/, '')}`,
};

/** Whether two ways of writing lead to the same account. */
export function sameAddress(coin: CoinType, one: string, other: string): boolean {
  const normalised = normalise[coin.name] ?? ((address) => address);
  return normalised(one) === normalised(other);
}
