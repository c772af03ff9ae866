import { afterEach, expect, test, vi } from 'vitest';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import {
  InsufficientFundsException,
  TransactionException,
  TransferRejectedException,
} from '../../error/transaction_errors';
import { refusalWhileStaging, transportSummary } from './evm_node_errors';
import { EvmRpcClient } from './evm_rpc_client';
import { EvmRpcException } from './evm_rpc_exception';

afterEach(() => void vi.useRealTimers());

function clientOf(...answers: FakeResponse[]) {
  const http = new FakeHttp(() => answers.shift() ?? { status: 500 });
  return { http, client: new EvmRpcClient(http.clients, 'https://node.test/v3/key') };
}

test('a node that wants fewer requests is asked again twice', async () => {
  vi.useFakeTimers();
  const busy = { status: 429 };
  const { client, http } = clientOf(busy, busy, { body: '{"result":"0x1"}' }, busy, busy, busy);
  const outcome = client.call('eth_chainId');
  await vi.advanceTimersByTimeAsync(599);
  expect(http.requests).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1_800);
  expect(http.requests).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(await outcome).toBe('0x1');
  expect(http.requests.map(({ body, url }) => [url, JSON.parse(body)])).toEqual(
    [1, 2, 3].map((id) => [
      'https://node.test/v3/key',
      { jsonrpc: '2.0', id, method: 'eth_chainId', params: [] },
    ]),
  );
  const refused = client.call('eth_chainId').catch((error) => error);
  await vi.runAllTimersAsync();
  expect(await refused).toMatchObject({ status: 429 });
});

test.each([
  ['{"error":null,"result":null}', null],
  ['{"result":{"nonce":"0x0"}}', { nonce: '0x0' }],
  [
    '{"error":{"code":3,"message":"execution reverted","data":"0x08c379a0"}}',
    new EvmRpcException('execution reverted', 3, '0x08c379a0'),
  ],
  ['{"error":{"message":"reverted","data":{"data":"0xff"}}}', new EvmRpcException('reverted', null, '0xff')],
  ['{"error":{"code":-32000,"message":"no","data":"why"}}', new EvmRpcException('no', -32000)],
  ['{"error":"no"}', new EvmRpcException('no')],
])('the reply %s', async (body, expected) => {
  const { client } = clientOf({ body });
  expect(await client.call('eth_call').catch((error) => error)).toEqual(expected);
});

test('what is no reply fails at once', async () => {
  const { client, http } = clientOf({ body: '[]' }, { body: '<html>' }, { status: 502 });
  for (const message of ['the answer is not a JSON object', 'not JSON', 'HTTP 502']) {
    await expect(client.call('eth_call')).rejects.toThrow(message);
  }
  expect(http.requests).toHaveLength(3);
});

test('errors become sentences', () => {
  const summaries = [
    new HttpFailure('badResponse', '', 429),
    new HttpFailure('badResponse', '', 503),
    new HttpFailure('receiveTimeout', ''),
    new HttpFailure('connectionError', ''),
    new TransactionException('another chain'),
  ].map(transportSummary);
  expect(summaries).toEqual([
    'the Ethereum node is rate-limiting requests — wait a moment and try again, or switch nodes in Settings',
    'the Ethereum node answered HTTP 503 — try again, or switch nodes in Settings',
    'the Ethereum node timed out — check your connection or switch nodes in Settings',
    'the Ethereum node could not be reached — check your connection or switch nodes in Settings',
    'TransactionException: another chain',
  ]);
  const refusals = ['Insufficient funds for gas', 'execution Reverted: no', 'nonce too low'].map((message) =>
    refusalWhileStaging(new EvmRpcException(message)),
  );
  expect(refusals).toEqual([
    new InsufficientFundsException('Insufficient funds for this amount plus the network fee'),
    new TransferRejectedException('The destination contract rejected the transfer: execution Reverted: no'),
    new TransactionException('The node rejected the transaction: nonce too low'),
  ]);
});
