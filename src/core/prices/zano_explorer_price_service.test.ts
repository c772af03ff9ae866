/*
 * Checks which services are asked for an asset's price, which answers count as a price, and how
 * long a price stays fresh. setUp joins the real service to a fake clock and fake HTTP, so that a
 * test sets the answers, moves the time and reads back the requests. The first test also collects
 * log lines, and the logger is set up anew after each test.
 */
import { afterEach, expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHttp } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { Asset } from '../assets/asset';
import { nativeAsset } from '../assets/native_asset';
import { VerifiedAssets } from '../assets/verified_assets';
import { CoinType } from '../coins/coin_type';
import { AppLogger } from '../utils/logger';
import { ZanoExplorerPriceService } from './zano_explorer_price_service';

const { zano, ethx, usdtOnEthereum, usdcOnSolana } = VerifiedAssets;
const bitcoin = nativeAsset(CoinType.bitcoin);
const monero = nativeAsset(CoinType.monero);
/**
 * Still has its contract, but is not on mainnet, so it is looked up by contract first and then by
 * ticker.
 */
const testUsdt = usdtOnEthereum.copyWith({ network: 'sepolia' });

afterEach(() => AppLogger.init());

/** Answers by the end of the address; what isn't there can't be reached. */
function setUp(answers: Record<string, unknown> = {}) {
  const clock = new FakeClock();
  // The first key that the path and query end with wins, so no key should be the end of another.
  // "/api/price" answers for ZANO but not for an address that goes on with "?asset_id=".
  const http = new FakeHttp(({ url }) => {
    const { pathname, search } = new URL(url);
    const key = Object.keys(answers).find((end) => (pathname + search).endsWith(end));
    if (key === undefined) {
      throw new HttpFailure('connectionError', 'no route');
    }
    const answer = answers[key];
    // A string goes out as it stands, which lets a test send broken JSON or digits that
    // JSON.stringify would round.
    return { body: typeof answer === 'string' ? answer : JSON.stringify(answer) };
  });
  const service = new ZanoExplorerPriceService(http.clients, clock);
  const asked = () => http.requests.splice(0).map(({ url }) => url.replace(/^https:\/\/([^/]+)/, '$1'));
  return { service, clock, answers, asked };
}

const explorer = 'zano-explorer.invalid/api/price';
const gecko = 'api.coingecko.com/api/v3/simple';
const paprika = 'api.coinpaprika.com/v1/tickers';

// No answers are set, so every source fails and the whole chain of requests shows, in order. An
// asset with an empty list is never asked about: a mainnet token without a contract isn't looked
// up by its ticker.
test.each([
  [zano, [explorer, `${gecko}/price?ids=zano&vs_currencies=usd`, `${paprika}/zano-zano`]],
  [monero, [`${gecko}/price?ids=monero&vs_currencies=usd`, `${paprika}/xmr-monero`]],
  [ethx, [`${explorer}?asset_id=${ethx.id}`]],
  // Anyone can call a token "USDT".
  [
    usdtOnEthereum,
    [`${gecko}/token_price/ethereum?contract_addresses=${usdtOnEthereum.contract}&vs_currencies=usd`],
  ],
  [usdtOnEthereum.copyWith({ contract: null }), []],
  [
    testUsdt,
    [
      `${gecko}/token_price/ethereum?contract_addresses=${usdtOnEthereum.contract}&vs_currencies=usd`,
      `${gecko}/price?ids=tether&vs_currencies=usd`,
      `${paprika}/usdt-tether`,
    ],
  ],
  [bitcoin, [`${gecko}/price?ids=bitcoin&vs_currencies=usd`, `${paprika}/btc-bitcoin`]],
  [
    new Asset({ id: 'x', ticker: 'ton', name: 'TON', decimals: 9 }),
    [`${gecko}/price?ids=the-open-network&vs_currencies=usd`],
  ],
  [new Asset({ id: 'x', ticker: 'XYZ', name: 'XYZ', decimals: 9 }), []],
])('whom it asks for the price of %s', async (asset, requests) => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  const { service, asked } = setUp();
  expect(await service.usdPrices([asset])).toEqual(new Map());
  expect(asked()).toEqual(requests);
  // One line for each failed request, and none where nobody was asked.
  expect(lines).toEqual(requests.map(() => `Price lookup failed for ${asset.ticker}: HttpFailure: no route`));
});

// ZANO goes through all three sources: "soon" is no number, 0 is no price, and the text "1.02"
// counts. The large bitcoin price is exactly 2 ** 64. Monero gets no usable answer from either
// service, so it is missing from the result.
test('the first price above 0 counts, in whatever form a service gives it', async () => {
  const { service } = setUp({
    '/api/price': { data: { fiat_prices: { usd: 'soon' } } },
    'ids=zano&vs_currencies=usd': { zano: { usd: 0 } },
    '/zano-zano': { quotes: { USD: { price: '1.02' } } },
    'ids=bitcoin&vs_currencies=usd': '[]',
    '/btc-bitcoin': '{"quotes":{"USD":{"price":18446744073709551616}}}',
    [`contract_addresses=${usdtOnEthereum.contract}&vs_currencies=usd`]: {
      [usdtOnEthereum.contract?.toLowerCase() ?? '']: { usd: 0.99 },
    },
    [`contract_addresses=${usdcOnSolana.contract}&vs_currencies=usd`]: {
      [usdcOnSolana.contract ?? '']: { usd: 1.01 },
    },
    'ids=monero&vs_currencies=usd': '<html>',
    '/xmr-monero': { quotes: null },
  });
  expect(await service.usdPrices([zano, bitcoin, usdtOnEthereum, usdcOnSolana, monero])).toEqual(
    new Map([
      [zano.id, 1.02],
      [bitcoin.id, 2 ** 64],
      [usdtOnEthereum.id, 0.99],
      [usdcOnSolana.id, 1.01],
    ]),
  );
});

test('a price counts for 90 s, then until there is a new one', async () => {
  const { service, clock, answers, asked } = setUp({
    'ids=monero&vs_currencies=usd': { monero: { usd: 300 } },
  });
  const prices = new Map([[monero.id, 300]]);
  expect(service.cachedUsdPrices([monero])).toEqual(new Map());
  expect(await service.usdPrices([monero])).toEqual(prices);
  expect(asked()).toHaveLength(1);

  // One millisecond short of the limit: the price is still fresh and nobody is asked.
  clock.advance(89_999);
  expect(service.cachedUsdPrices([monero])).toEqual(prices);
  expect(await service.usdPrices([monero])).toEqual(prices);
  expect(asked()).toEqual([]);

  clock.advance(2 * 3_600_000);
  // The fake HTTP reads this same object at each request, so from here on both of Monero's
  // services fail. The old price still comes from usdPrices, but no longer from cachedUsdPrices.
  delete answers['ids=monero&vs_currencies=usd'];
  expect(await service.usdPrices([monero])).toEqual(prices);
  expect(asked()).toHaveLength(2);
  expect(service.cachedUsdPrices([monero])).toEqual(new Map());
});
