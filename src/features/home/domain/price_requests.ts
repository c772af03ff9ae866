/*
 * Turns any number of `ask` calls into price requests that never overlap. A call replaces the
 * waiting list and starts the loop if none runs; a running loop picks the list up after its
 * current request. If A is being asked for when B and then C come in, C follows and B is dropped.
 */
import type { Asset } from '#/core/assets/asset';
import type { PriceService, UsdPrices } from '#/core/prices/price_service';
import { AppLogger } from '#/core/utils/logger';
import type { HomeSession } from './home_session';

/** Asks for prices, once at a time. Of the lists that are handed in meanwhile, the last one is asked for next. */
export class PriceRequests {
  readonly #prices: Pick<PriceService, 'usdPrices'>;
  readonly #session: Pick<HomeSession, 'isActive'>;
  readonly #onPrices: (prices: UsdPrices) => void;
  #waiting: readonly Asset[] = [];
  #isAsking = false;

  constructor(
    prices: Pick<PriceService, 'usdPrices'>,
    session: Pick<HomeSession, 'isActive'>,
    onPrices: (prices: UsdPrices) => void,
  ) {
    this.#prices = prices;
    this.#session = session;
    this.#onPrices = onPrices;
  }

  ask(assets: readonly Asset[]): void {
    this.#waiting = assets;
    if (!this.#isAsking) {
      void this.#ask();
    }
  }

  async #ask(): Promise<void> {
    this.#isAsking = true;
    while (this.#waiting.length > 0 && this.#session.isActive) {
      const assets = this.#waiting;
      // Emptied before the wait, so that a list handed in meanwhile is seen by the loop's
      // condition and not wiped.
      this.#waiting = [];
      try {
        this.#onPrices(await this.#prices.usdPrices(assets));
      } catch (error) {
        // A failed request is not repeated, but the loop goes on with a list that waits.
        AppLogger.w(`Home: no prices: ${error}`);
      }
    }
    this.#isAsking = false;
  }
}
