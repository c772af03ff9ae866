import { token } from '#/toolkit/locator';
import type { CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';
import { BrowserBookmarkStore } from './browser_bookmark_store';

/** One store for each chain with a browser. */
export class BrowserBookmarkStores {
  readonly #preferences: AppPreferences;
  readonly #stores = new Map<CoinType, BrowserBookmarkStore>();

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  forCoin(coin: CoinType): BrowserBookmarkStore {
    const store = this.#stores.get(coin) ?? new BrowserBookmarkStore(this.#preferences, coin);
    this.#stores.set(coin, store);
    return store;
  }
}

export const browserBookmarkStoresToken = token<BrowserBookmarkStores>('BrowserBookmarkStores');
