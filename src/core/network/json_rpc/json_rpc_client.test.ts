/*
 * Tests the JSON-RPC client from both ends. The first test asks a practice daemon through a local
 * host, which covers the real path of the bytes. The others use `FakeHttp`, whose function returns
 * a reply or throws a failure for each request and which keeps the requests for comparison. Log
 * lines are collected in `log`, and fake timers stand in for the pauses between tries.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { HttpFailure } from '#/platform/http/http_client';
import { startLocalHost } from '../../../../host/testing/local_host';
import { RpcError } from '../../../../practice/servers/json_rpc';
import { startServer } from '../../../../practice/servers/start_server';
import { ZanoDaemon } from '../../../../practice/zano/zano_daemon';
import { NetworkException, RpcException, ServerException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { JsonRpcClient } from './json_rpc_client';

const log: string[] = [];

beforeEach(() => {
  // Emptied in place, since the listener given to the logger pushes to this same array.
  log.length = 0;
  AppLogger.init((line) => log.push(`${line.level}: ${line.message}`));
});

afterEach(() => {
  AppLogger.init();
  vi.useRealTimers();
});

function clientOf(answer: () => FakeResponse) {
  const http = new FakeHttp(answer);
  return { http, client: new JsonRpcClient(http.clients, 'https://node.test:443') };
}

test('asks a daemon, amounts beyond 2^53 included', async () => {
  const host = await startLocalHost();
  const daemon = await startServer(new ZanoDaemon());
  // A double can't hold this amount: as a plain number it would turn into 12345678901234567168.
  daemon.methods.get_alias_reward = (params) => ({ params, reward: 12345678901234567890n });
  daemon.methods.refuse = () => {
    throw new RpcError(-1, 'Not today');
  };
  const client = new JsonRpcClient(hostHttpClients((await host.connect()).services.http), daemon.url);
  expect(await client.call('get_alias_reward', { alias: 'me' })).toEqual({
    params: { alias: 'me' },
    reward: 12345678901234567890n,
  });
  await expect(client.call('refuse', {})).rejects.toEqual(new RpcException('Not today'));
  daemon.sendsGarbage = true;
  await expect(client.call('getinfo', {})).rejects.toEqual(new ServerException('RPC request failed', 200));
  // Only the garbage is logged. The refusal before it was a proper JSON-RPC answer, and the client
  // passes an `RpcException` on without a log line.
  expect(log).toEqual(['error: JSON-RPC getinfo failed: badResponse (HTTP 200)']);
  await host.stop();
});

test('a daemon that can not be reached is tried three times, with the same request', async () => {
  vi.useFakeTimers();
  const { http, client } = clientOf(() => {
    throw new HttpFailure('connectionError', 'refused');
  });
  // The `catch` is attached at once, so that the rejection is never unhandled while the timers are
  // moved on.
  const outcome = client.callRaw('get_alias_by_address', 'ZxAddress').catch((error) => error);
  // The tries go out at 0, 300 and 900 ms, as the pauses are 300 and 600 ms. The steps stop at
  // 299, 899 and 900 ms, just before the second pause of each kind would be missed.
  await vi.advanceTimersByTimeAsync(299);
  expect(http.requests).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(600);
  expect(http.requests).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(1);
  expect(await outcome).toEqual(new NetworkException('Could not reach RPC endpoint'));

  void client.callRaw('getinfo', {}).catch(() => {});
  await vi.advanceTimersByTimeAsync(0);
  // The repeats carry the id of the first try, and only a new call gets the next number.
  const first = '{"jsonrpc":"2.0","id":"1","method":"get_alias_by_address","params":"ZxAddress"}';
  const second = '{"jsonrpc":"2.0","id":"2","method":"getinfo","params":{}}';
  expect(http.requests.map(({ body }) => body)).toEqual([first, first, first, second]);
  expect(http.requests[0]).toMatchObject({
    method: 'POST',
    url: 'https://node.test/json_rpc',
    headers: { 'content-type': 'application/json' },
    connectTimeout: 15_000,
    sendTimeout: 30_000,
    receiveTimeout: 30_000,
  });
  // Lets the second call use up its pauses before the real timers come back.
  await vi.runAllTimersAsync();
});

// An empty body and a null result both give an empty object. An `error` that is a bare text is no
// JSON-RPC error, so such a reply counts as a failed request even with a result beside it.
test.each([
  ['', {}],
  ['{"result":null}', {}],
  ['{"error":null,"result":{"status":"OK"}}', { status: 'OK' }],
  ['{"error":{"code":-1}}', new RpcException('Unknown RPC error')],
  ['{"result":"text"}', new ServerException('RPC request failed', 200)],
  ['{"error":"text","result":{}}', new ServerException('RPC request failed', 200)],
])('the reply %s', async (body, outcome) => {
  const { client } = clientOf(() => ({ body }));
  expect(await client.call('getinfo', {}).catch((error) => error)).toEqual(outcome);
});

test.each([
  [new HttpFailure('receiveTimeout', ''), new NetworkException('RPC endpoint timed out')],
  [new HttpFailure('sendTimeout', ''), new ServerException('RPC request failed')],
  [new HttpFailure('badCertificate', ''), new ServerException('RPC request failed')],
  [{ status: 500, body: '{"result":{}}' }, new ServerException('RPC request failed', 500)],
])('%o fails at once', async (answer, exception) => {
  // The reply with status 500 has a body that `resultOf` would accept, so it is the HTTP client
  // that must turn the status into a failure.
  const { http, client } = clientOf(() => {
    if (answer instanceof HttpFailure) {
      throw answer;
    }
    return answer;
  });
  await expect(client.call('getinfo', {})).rejects.toEqual(exception);
  expect(http.requests).toHaveLength(1);
});
