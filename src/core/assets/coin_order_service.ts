import { token } from '#/toolkit/locator';
import { type CoinName, CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';

const orderKey = 'coin_order';

/** Where each chain stands until somebody sorts them. */
const places: Record<CoinName, number> = {
  bitcoin: 1,
  ethereum: 2,
  solana: 3,
  tron: 4,
  bitcoinCash: 5,
  zcash: 6,
  monero: 7,
  zano: 8,
};
const defaultOrder = CoinType.values.toSorted((a, b) => places[a.name] - places[b.name]);

/** The order of the chains in lists. All profiles share it. */
export class CoinOrderService {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** All chains: those that the stored order doesn't name come last. */
  get order(): readonly CoinType[] {
    const names = this.#preferences.getStringList(orderKey) ?? [];
    const stored = names.map((name) => CoinType.byName(name)).filter((coin) => coin !== null);
    return [...new Set([...stored, ...defaultOrder])];
  }

  setOrder(coins: readonly CoinType[]): Promise<void> {
    return this.#preferences.setStringList(
      orderKey,
      coins.map(({ name }) => name),
    );
  }
}

export const coinOrderServiceToken = token<CoinOrderService>('CoinOrderService');
