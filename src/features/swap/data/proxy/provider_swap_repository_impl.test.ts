/*
 * Drives the repository through a real `SwapProxyClient` over fake HTTP, so that both the request
 * that goes out and the reading of what comes back are checked. The fake answers with the text
 * that `answer` holds when a request is made, and the clock reads `now`; tests set either one
 * between calls. `beforeEach` builds the client, the repository and the request list anew, so no
 * kept status or currency list passes from one test to the next. The cases for quotes and statuses
 * come from JSON vectors that hold inputs together with expected results.
 */
import { beforeEach, expect, test } from 'vitest';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { FakeHttp } from '#/platform/http/fake_http';
import { ProviderQuote } from '../../domain/quotes/provider_quote';
import { UnreadableAnswerFailure } from '../../domain/unreadable_answer_exception';
import quoteVectors from '../../testing/swap_quotes.json';
import statusVectors from '../../testing/swap_status.json';
import { ProviderSwapRepositoryImpl } from './provider_swap_repository_impl';
import { SwapApiEndpoint } from './swap_api_endpoint';
import { SwapProxyClient } from './swap_proxy_client';
import type { WireOrder } from './swap_proxy_wire';

const url = 'https://proxy.example';
const sides = { from: knownAsset('BTC:BTC'), to: knownAsset('XMR:XMR') };
/**
 * `id` and `depositAddress` are the two fields without which an order can't be read. Tests spread
 * this object and change one field at a time.
 */
const order: WireOrder = { provider: 'swift', id: 'o1', status: 'waiting', depositAddress: 'bc1q' };

let answer: string;
let http: FakeHttp;
let now: number;
let repository: ProviderSwapRepositoryImpl;
beforeEach(() => {
  answer = JSON.stringify(order);
  now = 0;
  // The function reads `answer` at the time of the request, so a test can assign it after this
  // set-up.
  http = new FakeHttp(() => ({ body: answer }));
  const client = new SwapProxyClient(http.clients, url, new SwapApiEndpoint(url));
  repository = new ProviderSwapRepositoryImpl(client, { now: () => now, elapsed: () => now });
});

/**
 * The query of the latest request, as texts. When nothing was asked, `new URL('')` throws and the
 * test fails instead of comparing an empty query.
 */
const lastQuery = () => Object.fromEntries(new URL(http.requests.at(-1)?.url ?? '').searchParams);

test.each(quoteVectors.proxy)('quotes: $what', async (row) => {
  const { byReceive = false, error, fromDecimals, rows, selects, toDecimals } = row;
  answer = row.answer;
  // Decimals come from the row, so the same assets serve for vectors with different scales.
  const between = {
    from: sides.from.copyWith({ decimals: fromDecimals }),
    to: sides.to.copyWith({ decimals: toDecimals }),
    rateType: 'fixed',
  };
  const quotes = byReceive
    ? await repository.getReceiveQuotes({ ...between, amountTo: 3_000_000_000_000n })
    : await repository.getQuotes({ ...between, amount: 1_050_000n });
  // The side that was asked about sets the scale: 1_050_000 with 8 decimals goes out as 0.0105,
  // and 3_000_000_000_000 with 12 decimals as 3. `side` is sent just for a quote by the amount to
  // receive.
  expect(lastQuery()).toEqual({
    coinFrom: 'BTC',
    networkFrom: 'BTC',
    coinTo: 'XMR',
    networkTo: 'XMR',
    amount: byReceive ? '3' : '0.0105',
    rateType: 'fixed',
    ...(byReceive && { side: 'receive' }),
  });
  if (!quotes.ok) {
    expect(quotes.failure).toEqual(new UnreadableAnswerFailure(error ?? ''));
    return;
  }
  // Atomic amounts become texts, since JSON has no bigint, and a null amount is left out, so a
  // vector lists the amounts that a quote really has.
  const amounts = ({ amountFrom, amountTo, max, min }: ProviderQuote) =>
    Object.entries({ amountTo, amountFrom, min, max }).flatMap(([name, amount]) =>
      amount === null ? [] : [[name, `${amount}`] as const],
    );
  expect(
    quotes.value.map((quote) => ({
      provider: quote.provider,
      usable: quote.isUsable,
      ...Object.fromEntries(amounts(quote)),
    })),
  ).toEqual(rows);
  // Each key of `selects` is a wanted provider and its value the provider that should be picked,
  // or null for none.
  const selected = Object.keys(selects ?? {}).map((wanted) => [
    wanted,
    ProviderQuote.select(wanted, quotes.value)?.provider ?? null,
  ]);
  expect(Object.fromEntries(selected)).toEqual(selects);
});

test('an order goes out as the proxy takes it', async () => {
  const wanted = { ...sides, provider: 'swift', amount: 1_050_000n, withdrawalAddress: '4A' };
  // An empty refund address and a null extra id must not appear in the body at all, and a missing
  // rate type becomes "fixed".
  await repository.createOrder({ ...wanted, refundAddress: '', withdrawalExtraId: null });
  // `amount` is still present here, but `amountTo` takes its place and is scaled by the decimals
  // of the asset to receive.
  await repository.createOrder({
    ...wanted,
    amountTo: 3_000_000_000_000n,
    refundAddress: 'bc1q',
    rateType: 'float',
  });
  const [first, second] = http.requests.map(({ body }) => JSON.parse(body));
  const pair = { coinFrom: 'BTC', networkFrom: 'BTC', coinTo: 'XMR', networkTo: 'XMR' };
  const both = { provider: 'swift', ...pair, withdrawalAddress: '4A' };
  expect(first).toEqual({ ...both, amount: '0.0105', rateType: 'fixed' });
  expect(second).toEqual({ ...both, amount: '3', rateType: 'float', refundAddress: 'bc1q', side: 'receive' });
  expect(http.requests[0]).toMatchObject({ method: 'POST', url: `${url}/desktop/swap/create` });
});

test('an order without a place to pay to is none', async () => {
  answer = JSON.stringify({ ...order, depositAddress: '' });
  expect(
    await repository.createOrder({ ...sides, provider: 'swift', amount: 1n, withdrawalAddress: '4A' }),
  ).toMatchObject({
    failure: new UnreadableAnswerFailure('Swap order is missing "depositAddress"'),
  });
});

test.each(statusVectors.texts)('“$text” is $status', ({ status, text }) => {
  expect(SwapOrderStatus.fromWire(text)).toBe(status);
});

// Traces one entry: asked at 0 s; a blank hash at 10 s counts as none and is served from memory; a
// real hash asks again, and that answer is kept from 10 s on; at 20 s it is 10 s old and serves a
// question without a hash; at 25 s it is 15 s old, so the fifth question goes out as the third
// request.
test('a status is kept for 15 s, unless a provider may say more', async () => {
  const ask = async (depositHash: string | null, at: number) => {
    now = at;
    expect(
      await repository.getOrderStatus({ ...sides, provider: 'swift', id: 'o1', depositHash }),
    ).toMatchObject({ value: { id: 'o1', status: 'waiting' } });
    return http.requests.length;
  };
  // The elements are awaited one after another, which keeps the clock and the request counts in
  // step.
  expect([
    await ask(null, 0),
    await ask(' ', 10_000),
    await ask('tx', 10_000),
    await ask(null, 20_000),
    await ask('tx', 25_000),
  ]).toEqual([1, 1, 2, 2, 3]);
  expect(lastQuery()).toEqual({ provider: 'swift', id: 'o1', depositHash: 'tx' });
});

// The clock stands still between the two questions, so the second can succeed only if the wrong
// answer was not kept.
test('another order’s status is no answer', async () => {
  answer = JSON.stringify({ ...order, id: 'o2', status: 'success' });
  const question = { ...sides, provider: 'swift', id: 'o1' };
  expect(await repository.getOrderStatus(question)).toMatchObject({ ok: false });
  answer = JSON.stringify(order);
  expect(await repository.getOrderStatus(question)).toMatchObject({ value: { status: 'waiting' } });
});

test('the list of currencies is asked for until there is one', async () => {
  answer = '{"data":null}';
  expect(await repository.getCurrencies()).toMatchObject({ value: [] });
  const networks = [
    { network: 'sol', name: 'Solana', memoNeeded: true },
    { network: '' },
    { network: 'bsc' },
  ];
  // Three things yield no asset here: a network with an empty name, a currency without networks,
  // and a row that is no object.
  answer = JSON.stringify({ data: [{ code: 'bonk', icon: 'https://x/y.png', networks }, { code: 'x' }, 5] });
  for (const _ of 'ab') {
    const currencies = await repository.getCurrencies();
    expect(currencies).toMatchObject({
      value: [
        { key: 'BONK:SOL', name: 'BONK', networkLabel: 'Solana', decimals: 18, memoRequired: true },
        { key: 'BONK:BSC', networkLabel: 'BSC', iconUrl: 'https://x/y.png', crossChain: true },
      ],
    });
  }
  // Three calls make two requests: the empty first list is not kept, the second is, and the last
  // call is served from it.
  expect(http.requests.map((request) => request.url)).toEqual([`${url}/currencies`, `${url}/currencies`]);
});

test('providers without an id are left out', async () => {
  // The first provider has no name and takes its id for one; the second has no id and is dropped.
  answer = '{"providers":[{"id":"a"},{"name":"B"},{"id":"c","name":"C","url":"https://c"}]}';
  expect(await repository.getProviders()).toMatchObject({
    value: [
      { id: 'a', name: 'a', url: null },
      { id: 'c', name: 'C', url: 'https://c' },
    ],
  });
});
