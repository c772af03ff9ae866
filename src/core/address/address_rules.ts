import type { CoinName } from '../coins/coin_type';

export interface AddressRules {
  /**
   * The one way in which the chain's own wallets write the address that the text means, whatever its case, prefix and
   * blanks. Two texts mean the same address when both answers are the same. Null: the text is no address of the main
   * network, or has a mistake in it.
   */
  canonical(text: string): string | null;
}

/** Fetched when an address is there to be read: some of them need the arithmetic of their chain. */
export const addressRules: Readonly<Record<CoinName, () => Promise<AddressRules>>> = {
  zano: () => import('./rules/zano'),
  monero: () => import('./rules/monero'),
  bitcoin: () => import('./rules/bitcoin'),
  ethereum: () => import('./rules/ethereum'),
  zcash: () => import('./rules/zcash'),
  tron: () => import('./rules/tron'),
  bitcoinCash: () => import('./rules/bitcoin_cash'),
  solana: () => import('./rules/solana'),
};
