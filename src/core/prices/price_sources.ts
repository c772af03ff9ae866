/*
 * Describes how to ask three price services for a dollar price, without sending anything. Each
 * function pairs a request with a reader that picks the price out of the parsed answer, so that
 * the caller can treat all services alike. What a reader returns is still unchecked and may be
 * text, a number or undefined.
 */
import { coinGeckoUrl, coinPaprikaUrl, zanoExplorerUrl } from '#/config/deployment';
import { Env } from '#/config/env';
import type { HttpRequest } from '#/platform/http/http_client';
import { jsonMember } from '../utils/json_member';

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
    price: (answer) => jsonMember(answer, 'data', 'fiat_prices', 'usd'),
  };
}

export function coinGeckoPrice(id: string): PriceSource {
  return {
    request: coinGeckoRequest('/simple/price', { ids: id }),
    price: (answer) => jsonMember(answer, id, 'usd'),
  };
}

export function coinGeckoTokenPrice(platform: string, contract: string): PriceSource {
  return {
    request: coinGeckoRequest(`/simple/token_price/${platform}`, { contract_addresses: contract }),
    // The answer may name the contract in small letters or just as it was asked for. Solana
    // addresses depend on case, so both spellings are tried.
    price: (answer) =>
      jsonMember(answer, contract.toLowerCase(), 'usd') ?? jsonMember(answer, contract, 'usd'),
  };
}

export function coinPaprikaPrice(id: string): PriceSource {
  return {
    request: { url: `${Env.optional('COINPAPRIKA_API_URL', coinPaprikaUrl)}/tickers/${id}` },
    price: (answer) => jsonMember(answer, 'quotes', 'USD', 'price'),
  };
}

/**
 * The currency comes after the spread, so a caller's query can't replace it.
 */
function coinGeckoRequest(path: string, query: Readonly<Record<string, string>>): HttpRequest {
  return {
    url: Env.optional('COINGECKO_API_URL', coinGeckoUrl) + path,
    query: { ...query, vs_currencies: 'usd' },
  };
}
