import type { CoinType } from '../coins/coin_type';

/** "Zano Wallet", given to a coin's first wallet. */
export function firstWalletName({ displayName }: CoinType): string {
  return `${displayName} Wallet`;
}

/** "Zano 2", or the next number that is free. */
export function numberedWalletName({ displayName }: CoinType, taken: readonly string[]): string {
  let number = 2;
  while (taken.includes(`${displayName} ${number}`)) {
    number += 1;
  }
  return `${displayName} ${number}`;
}

/** Whether the app, not the user or an alias, gave this name. */
export function isDefaultWalletName({ displayName }: CoinType, name: string): boolean {
  return name.startsWith(`${displayName} `) && /^(Wallet|\d+)$/.test(name.slice(displayName.length + 1));
}
