import { coinGeckoUrl, coinPaprikaUrl, zanoExplorerUrl } from '#/config/deployment';
import { Env } from '#/config/env';
import type { HttpRequest } from '#/platform/http/http_client';
import { isJsonObject } from '../utils/json_object';

/** One question to one price service. */
export interface PriceSource {
  readonly request: HttpRequest;
  /** What the answer has in the place of the dollar price. */
  readonly price: (answer: unknown) => unknown;
}

/** Without an asset id: the price of ZANO. */
export function zanoExplorerPrice(assetId: string | null): PriceSource {
  return {
    request: {
      url: `${Env.optional('ZANO_EXPLORER_API_URL', zanoExplorerUrl)}/price`,
      query: { asset_id: assetId },
    },
    price: (answer) => memberOf(answer, 'data', 'fiat_prices', 'usd'),
  };
}

export function coinGeckoPrice(id: string): PriceSource {
  return {
    request: coinGeckoRequest('/simple/price', { ids: id }),
    price: (answer) => memberOf(answer, id, 'usd'),
  };
}

export function coinGeckoTokenPrice(platform: string, contract: string): PriceSource {
  return {
    request: coinGeckoRequest(`/simple/token_price/${platform}`, { contract_addresses: contract }),
    price: (answer) => memberOf(answer, contract.toLowerCase(), 'usd') ?? memberOf(answer, contract, 'usd'),
  };
}

export function coinPaprikaPrice(id: string): PriceSource {
  return {
    request: { url: `${Env.optional('COINPAPRIKA_API_URL', coinPaprikaUrl)}/tickers/${id}` },
    price: (answer) => memberOf(answer, 'quotes', 'USD', 'price'),
  };
}

function coinGeckoRequest(path: string, query: Readonly<Record<string, string>>): HttpRequest {
  return {
    url: Env.optional('COINGECKO_API_URL', coinGeckoUrl) + path,
    query: { ...query, vs_currencies: 'usd' },
  };
}

function memberOf(json: unknown, ...names: readonly string[]): unknown {
  return names.reduce((value, name) => (isJsonObject(value) ? value[name] : undefined), json);
}
