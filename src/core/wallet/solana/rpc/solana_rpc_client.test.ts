/*
 * Runs the Solana RPC client and the side channel against a fake HTTP layer, so that what is
 * checked is both what comes back and which requests went out. Most responders either echo the
 * calls or throw the failure that the HTTP layer gives for a bad status. Timers are fake: a pause
 * in the client passes only when a test advances the time. Rejected API keys are remembered
 * outside the clients, so a key refused in one test stays refused for those after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHttp, type FakeRequest, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { delay } from '#/toolkit/timers';
import { isJsonObject } from '../../../utils/json_object';
import { parseJson } from '../../../utils/parse_json';
import { SolanaRpcException, SolanaTransportException } from './solana_rpc';
import { SolanaRpcClient } from './solana_rpc_client';
import { SolanaSideChannel } from './solana_side_channel';

const url = 'https://node.test';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Answers each call with its method and its first parameter. */
function echo({ body }: FakeRequest): FakeResponse {
  // A lone call arrives as an object and a batch as a list; wrapping and flattening turns both
  // into a list.
  const answers = [parseJson(body)].flat().map((call) => {
    const { id, method, params } = isJsonObject(call) ? call : {};
    return { id, result: [method, Array.isArray(params) ? params[0] : null] };
  });
  // Batch answers go back in reverse, so a client that matched them by position instead of by id
  // would fail the tests.
  return { body: JSON.stringify(answers.length > 1 ? answers.reverse() : answers[0]) };
}

/**
 * It throws instead of returning, as the client expects of a bad status, and the type `never` lets
 * it stand wherever a response is expected.
 */
function refuses(status: number, rest: Partial<FakeResponse> = {}): never {
  throw new HttpFailure('badResponse', `HTTP ${status}`, status, rest.headers ?? {}, String(rest.body ?? ''));
}

test('no body asks for a method twice, and results come in the order of the calls', async () => {
  const http = new FakeHttp(echo);
  const rpc = new SolanaRpcClient(http.clients, url);
  const calls = [
    ['getBalance', ['a']],
    ['getSlot', ['b']],
    ['getBalance', ['c']],
  ] as const;
  expect(await rpc.batch(calls)).toEqual(calls.map(([method, [first]]) => [method, first]));
  const sent = http.requests.map(({ body }) => parseJson(body));
  // The second `getBalance` opens another group, and a group of one is sent as a plain object
  // rather than a list: ids 1 and 2 share a body, 3 goes alone.
  expect(sent).toMatchObject([[{ id: 1 }, { id: 2 }], { id: 3, method: 'getBalance' }]);
  // An empty batch gives an empty list and sends nothing, so the count stays at 2.
  expect([await rpc.batch([]), http.requests.length]).toEqual([[], 2]);
});

test('much is asked at once, but not all, and nothing more after a failure', async () => {
  const http = new FakeHttp(async (request) => {
    await delay(100);
    return request.body.includes('"bad"') ? refuses(500) : echo(request);
  });
  const rpc = new SolanaRpcClient(http.clients, url);
  // All twelve calls use one method, so each needs its own request. Five at a time, at 100 ms
  // each, they take three rounds (5, 5 and 2) and end at 300 ms.
  const names = Array.from({ length: 12 }, (_, place) => `${place}`);
  const results = rpc.batch(names.map((name) => ['getTransaction', [name]]));
  await vi.advanceTimersByTimeAsync(99);
  expect(http.requests).toHaveLength(5);
  await vi.advanceTimersByTimeAsync(201);
  expect(await results).toEqual(names.map((name) => ['getTransaction', name]));

  const failed = expect(
    rpc.batch(['bad', ...names].map((name) => ['getTransaction', [name]])),
  ).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(1_000);
  await failed;
  // The first twelve requests belong to the batch that succeeded. Of the thirteen in the failing
  // one, fewer than ten may have gone out.
  expect(http.requests.length).toBeLessThan(12 + 10);
});

// The calls name two different methods, so they go out as one real batch. In the second case the
// object holds no error, so it is refused only for not being a list.
test.each([
  ['an answer that lacks a call', '[{"id":1,"result":1}]', 'node.test gave no answer to getSlot'],
  ['an answer that is no list', '{"id":1,"result":1}', 'node.test did not answer a batch'],
  ['a page', '<html>', 'node.test answered something other than JSON'],
])('%s is no answer', async (_case, body, message) => {
  const rpc = new SolanaRpcClient(new FakeHttp(() => ({ body })).clients, url);
  await expect(rpc.batch([['getBalance'], ['getSlot']])).rejects.toEqual(
    new SolanaTransportException(message),
  );
});

// Seconds are obeyed up to the limit of ten, so 120 becomes 10,000 ms; the date leads to the
// default of 800 ms.
test.each([
  ['3', 3_000],
  ['120', 10_000],
  ['Fri, 01 Jan 2027 00:00:00 GMT', 800],
])('a node that wants a pause of "%s" gets it once', async (retryAfter, pauseMs) => {
  const http = new FakeHttp(() => refuses(429, { headers: { 'retry-after': retryAfter } }));
  const asked = new SolanaRpcClient(http.clients, url).request('getSlot');
  // The expectation is attached before time moves on, because the promise rejects while the timers
  // advance and would otherwise count as unhandled.
  const failed = expect(asked).rejects.toThrow('node.test answered HTTP 429');
  await vi.advanceTimersByTimeAsync(pauseMs - 1);
  expect(http.requests).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  await failed;
  expect(http.requests).toHaveLength(2);
});

test('two requests that lose their key at the same moment both go on without it, as do all others', async () => {
  const helius = 'https://mainnet.helius-rpc.com/';
  const http = new FakeHttp((request) => (request.url.includes('lost-key') ? refuses(401) : echo(request)));
  const rpc = new SolanaRpcClient(http.clients, helius, 'lost-key');
  const both = await Promise.all([rpc.request('getSlot'), rpc.request('getBalance')]);
  expect(both).toEqual([
    ['getSlot', null],
    ['getBalance', null],
  ]);
  await new SolanaRpcClient(http.clients, helius, 'lost-key').request('getSlot');
  // Both first requests leave with the key before either refusal is back, and each is repeated
  // without it. The fifth comes from a new client, which never tries the key again.
  expect(http.requests.map((request) => request.url.includes('lost-key'))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});

test('an error of the node keeps its data, and keys stay out of it', async () => {
  const error = { code: -32002, message: 'see ?api-key=hidden', data: { err: 'BlockhashNotFound' } };
  // The status is 500, yet the body holds a JSON-RPC error, so this must surface as the node's
  // error and not as a missing answer.
  const http = new FakeHttp(() => refuses(500, { body: JSON.stringify({ error }) }));
  const asked = new SolanaRpcClient(http.clients, url).request('getSlot');
  await expect(asked).rejects.toBeInstanceOf(SolanaRpcException);
  await expect(asked).rejects.toMatchObject({
    code: -32002,
    message: 'see ?api-key=<key>',
    transactionError: 'BlockhashNotFound',
  });
});

test('a proxy that fails is left alone for two minutes, one that refuses is not', async () => {
  const clock = new FakeClock();
  // The answer can be swapped, so that one and the same proxy first refuses and then breaks down.
  let answer = (): FakeResponse => ({ body: '{"error":{"code":1,"message":"no"}}' });
  const { clients } = new FakeHttp(() => answer());
  const side = new SolanaSideChannel({ clock, http: clients, heliusApiKey: '', proxyRpcUrl: url });
  await expect(side.current?.request('getSlot')).rejects.toThrow('no');
  answer = () => ({ body: 'down' });
  await expect(side.current?.request('getSlot')).rejects.toThrow(SolanaTransportException);
  // The pause is 120,000 ms: one millisecond earlier the proxy is still withheld.
  clock.advance(119_999);
  expect(side.current).toBeNull();
  clock.advance(1);
  expect(side.current).not.toBeNull();
});
