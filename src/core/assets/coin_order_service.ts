import { token } from '#/toolkit/locator';
import { CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';

const orderKey = 'coin_order';

const defaultOrder: readonly CoinType[] = [
  CoinType.bitcoin,
  CoinType.ethereum,
  CoinType.solana,
  CoinType.tron,
  CoinType.bitcoinCash,
  CoinType.zcash,
  CoinType.monero,
  CoinType.zano,
];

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
    return [...new Set([...stored, ...defaultOrder, ...CoinType.values])];
  }

  setOrder(coins: readonly CoinType[]): Promise<void> {
    return this.#preferences.setStringList(
      orderKey,
      coins.map(({ name }) => name),
    );
  }
}

export const coinOrderServiceToken = token<CoinOrderService>('CoinOrderService');
