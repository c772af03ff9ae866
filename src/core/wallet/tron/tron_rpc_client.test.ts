import { afterEach, expect, test, vi } from 'vitest';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { decodeTronNodeMessage } from './decode_tron_node_message';
import { isTronGridHost } from './is_tron_grid_host';
import { TronRelayException, transportSummary } from './tron_node_steps';
import { TronRpcClient } from './tron_rpc_client';
import { TronRpcException } from './tron_rpc_exception';

afterEach(() => void vi.useRealTimers());

function clientOf(url: string, ...answers: FakeResponse[]) {
  const http = new FakeHttp(() => answers.shift() ?? { status: 500 });
  const client = new TronRpcClient(http.clients, url, { apiKey: 'secret' });
  const keys = () => http.requests.map(({ headers }) => headers?.['tron-pro-api-key'] ?? null);
  return { http, client, keys };
}

test('a busy node is asked again twice, and a refused key is never sent again', async () => {
  vi.useFakeTimers();
  const busy = { status: 429 };
  const { client, http, keys } = clientOf(
    'https://api.trongrid.io:443/',
    { status: 401 },
    busy,
    busy,
    {},
    busy,
    busy,
    busy,
  );
  const outcome = client.post('getaccount', { address: 'T' });
  await vi.advanceTimersByTimeAsync(600);
  expect(http.requests).toHaveLength(3);
  await vi.advanceTimersByTimeAsync(1_800);
  expect(await outcome).toEqual({});
  expect(keys()).toEqual(['secret', null, null, null]);
  expect(http.requests[0]).toMatchObject({
    url: 'https://api.trongrid.io/wallet/getaccount',
    body: '{"address":"T"}',
  });
  const refused = client.post('getnowblock').catch((error) => error);
  await vi.runAllTimersAsync();
  expect(await refused).toMatchObject({ status: 429 });
});

test('the key goes to TronGrid only', async () => {
  const { client, keys } = clientOf('https://trongrid.io.node.test', {});
  await client.post('getnowblock');
  expect(keys()).toEqual([null]);
  expect(['https://TRONGRID.io', 'trongrid.io', 'https://nottrongrid.io'].map(isTronGridHost)).toEqual([
    true,
    false,
    false,
  ]);
});

test.each([
  ['', {}],
  ['null', {}],
  ['{"balance":12345678901234567890}', { balance: 12345678901234567890n }],
  ['{"Error":"class NullPointerException","a":1}', new TronRpcException('class NullPointerException')],
  ['["a"]', new TronRpcException('unexpected response shape: ["a"]')],
  ['<html>', new TronRpcException('the node answered something other than JSON')],
])('the reply %s', async (body, expected) => {
  const { client } = clientOf('https://node.test', { body });
  expect(await client.post('getaccount').catch((error) => error)).toEqual(expected);
});

test('messages of nodes are decoded where they are hexadecimal', () => {
  const messages = ['4f4b', '4f4', 'c328', 'busy', '', undefined];
  expect(messages.map(decodeTronNodeMessage)).toEqual(['OK', '4f4', 'c328', 'busy', '', '']);
});

test('errors become sentences', () => {
  const summaries = [
    new HttpFailure('badResponse', '', 429),
    new HttpFailure('badResponse', '', 503),
    new TronRelayException('SERVER_BUSY: busy'),
    new HttpFailure('sendTimeout', ''),
    new HttpFailure('badCertificate', ''),
  ].map(transportSummary);
  expect(summaries).toEqual([
    'the TRON node is rate-limiting requests — wait a moment and try again, or switch nodes in Settings',
    'the TRON node answered HTTP 503 — try again, or switch nodes in Settings',
    'the TRON node could not relay the transaction (SERVER_BUSY: busy)',
    'the TRON node timed out — check your connection or switch nodes in Settings',
    'the TRON node could not be reached — check your connection or switch nodes in Settings',
  ]);
});
