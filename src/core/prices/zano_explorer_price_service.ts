/*
 * Finds dollar prices and remembers the last one for each asset id. usdPrices refreshes what is
 * missing or stale, all assets at once, and then answers from the cache; cachedUsdPrices answers
 * from the cache alone. For one asset the sources are asked one after another until one gives a
 * price above 0.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { HttpClient, HttpClientFactory } from '#/platform/http/http_client';
import { FormatException } from '#/toolkit/format_exception';
import type { Asset } from '../assets/asset';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import type { PriceService, UsdPrices } from './price_service';
import type { PriceSource } from './price_sources';
import { priceSourcesOf } from './price_sources_of';

/**
 * The limit itself is already stale: a price aged 89,999 ms is fresh, one aged 90,000 ms is not.
 */
const freshForMs = 90_000;
const timeoutMs = 10_000;

interface CachedPrice {
  readonly usd: number;
  readonly fetchedAt: number;
}

/** Asks the block explorer of Zano, which alone knows the assets of that chain, and public services for the rest. */
export class ZanoExplorerPriceService implements PriceService {
  readonly #http: HttpClient;
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  /**
   * Stale entries stay, because usdPrices falls back on them when a refresh brings nothing.
   */
  readonly #cache = new Map<string, CachedPrice>();

  constructor(clients: HttpClientFactory, clock: Pick<DeviceClock, 'elapsed'>) {
    this.#http = clients({ connectTimeout: timeoutMs, receiveTimeout: timeoutMs });
    this.#clock = clock;
  }

  async usdPrices(assets: readonly Asset[]): Promise<UsdPrices> {
    // Taken before the requests, so a price's age includes the time its lookup took.
    const now = this.#clock.elapsed();
    await Promise.all(
      assets.filter(({ id }) => !this.#freshPrice(id, now)).map((asset) => this.#refresh(asset, now)),
    );
    // Age is not checked here, so an asset whose refresh failed keeps its old price.
    return pricesOf(assets, (id) => this.#cache.get(id));
  }

  cachedUsdPrices(assets: readonly Asset[]): UsdPrices {
    const now = this.#clock.elapsed();
    return pricesOf(assets, (id) => this.#freshPrice(id, now));
  }

  #freshPrice(id: string, now: number): CachedPrice | undefined {
    const cached = this.#cache.get(id);
    return cached && now - cached.fetchedAt < freshForMs ? cached : undefined;
  }

  async #refresh(asset: Asset, now: number): Promise<void> {
    const usd = await this.#priceFor(asset);
    if (usd !== null) {
      this.#cache.set(asset.id, { usd, fetchedAt: now });
    }
  }

  async #priceFor(asset: Asset): Promise<number | null> {
    for (const source of priceSourcesOf(asset)) {
      try {
        const usd = await this.#ask(source);
        // 0 means no price and moves on to the next source without a log line.
        if (usd > 0) {
          return usd;
        }
      } catch (error) {
        // Caught for each source, so that one failure neither stops the later sources nor rejects
        // the Promise.all in usdPrices.
        AppLogger.w(`Price lookup failed for ${asset.ticker}: ${error}`);
      }
    }
    return null;
  }

  async #ask({ request, price }: PriceSource): Promise<number> {
    const { body } = await this.#http.send(request);
    return readPrice(price(parseJson(body)));
  }
}

function pricesOf(
  assets: readonly Asset[],
  priceOf: (id: string) => CachedPrice | undefined,
): Map<string, number> {
  const prices = new Map<string, number>();
  for (const { id } of assets) {
    const price = priceOf(id);
    if (price) {
      prices.set(id, price.usd);
    }
  }
  return prices;
}

/** Some services write prices as text. 0: the answer has none. */
function readPrice(value: unknown): number {
  if (typeof value !== 'string' && typeof value !== 'number' && typeof value !== 'bigint') {
    return 0;
  }
  // "1.02" becomes 1.02 and empty text becomes 0, while "soon" becomes NaN and throws, which
  // #priceFor logs.
  const price = Number(value);
  if (!Number.isFinite(price)) {
    throw new FormatException('the price is not a number');
  }
  return price;
}
