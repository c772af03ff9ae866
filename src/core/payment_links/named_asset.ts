import type { CoinType } from '../coins/coin_type';

/** What links call it, the surest first. The formats have no word for it, so each wallet has found one. */
const assetKeys = [
  ...['assetid', 'contractaddress', 'tokenaddress', 'contract', 'tokenid', 'spltoken', 'mint'],
  ...['asset', 'token', 'currency', 'coin', 'symbol', 'ticker'],
];

/**
 * The asset that a link asks for: an id, a contract or a ticker. Null when it names none, so that an amount is one of
 * the chain's own coin.
 */
export function namedAsset(coin: CoinType | null, parameters: ReadonlyMap<string, string>): string | null {
  const named = valueOfAny(assetKeys, parameters);
  const isOwnCoin = coin && [coin.name, coin.displayName, coin.ticker].some((name) => isSame(name, named));
  return isOwnCoin ? coin.ticker : named;
}

/** Links are also written "contractAddress", "spl-token", "ASSET_ID". Null when none of the keys has a value. */
export function valueOfAny(keys: readonly string[], parameters: ReadonlyMap<string, string>): string | null {
  const names = new Map(
    [...parameters.keys()].map((name) => [name.toLowerCase().replace(/[^a-z]/g, ''), name]),
  );
  for (const key of keys) {
    const value = parameters.get(names.get(key) ?? '')?.trim();
    if (value) {
      return value;
    }
  }
  return null;
}

function isSame(name: string, text: string | null): boolean {
  return name.toLowerCase() === text?.toLowerCase();
}
