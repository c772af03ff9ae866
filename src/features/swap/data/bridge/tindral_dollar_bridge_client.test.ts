/*
 * Checks how the bridge client turns an answer into a payload or an exception, over a fake HTTP
 * layer that gives one fixed answer to each request. `fetchRates` is used for the shared
 * unwrapping of answers, and `fetchDepositSettlement` for the call that bypasses it.
 */
import { expect, test } from 'vitest';
import { ServerException } from '#/core/error/exceptions';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { UnreadableAnswerException } from '../../domain/unreadable_answer_exception';
import { BridgeServerException } from './bridge_server_exception';
import { TindralDollarBridgeClient } from './tindral_dollar_bridge_client';

const clientOf = (answer: FakeResponse) =>
  new TindralDollarBridgeClient(new FakeHttp(() => answer).clients, 'https://bridge.example');
const json = (value: unknown, status = 200): FakeResponse => ({ status, body: JSON.stringify(value) });

test.each<[string, unknown, unknown]>([
  ['its payload', { status: 200, payload: { buy: 1 } }, { buy: 1 }],
  ['a payload without a status', { payload: { buy: 1 } }, { buy: 1 }],
  ['no object', { status: 200, payload: [1] }, { status: 200, payload: [1] }],
  ['nothing around it', { buy: 1 }, { buy: 1 }],
])('an answer with %s', async (_, body, result) => {
  expect(await clientOf(json(body)).fetchRates()).toEqual(result);
});

// The first case arrives with HTTP status 200, so its 409 can only come from the body. The second
// expects the text of `error` instead of that of `message`. The third has no `status` in its body
// and therefore stays a plain `ServerException`.
test.each<[string, FakeResponse, ServerException]>([
  [
    'a refusal that looks like a success',
    json({ status: 409, message: 'too small', payload: { min: 5 } }),
    new BridgeServerException('too small', 409, { min: 5 }),
  ],
  [
    'a refusal',
    json({ status: 503, message: 'closed', error: 'no ZANO', payload: { max: 5 } }, 503),
    new BridgeServerException('no ZANO', 503, { max: 5 }),
  ],
  ['a server before the bridge', json({ message: 'closed' }, 503), new ServerException('closed', 503)],
  [
    'no object',
    json([]),
    new UnreadableAnswerException('TindralDollar bridge rates returned a non-object body', 200),
  ],
])('%s', async (_, answer, error) => {
  // The catch turns a rejection into a value. Should the call resolve instead, its payload would
  // be compared with the error and the test would fail.
  expect(
    await clientOf(answer)
      .fetchRates()
      .catch((thrown: unknown) => thrown),
  ).toEqual(error);
});

test('a deposit that the bridge hasn’t heard of is no error', async () => {
  expect(await clientOf(json({ status: 404, message: 'unknown' })).fetchDepositSettlement('1')).toEqual({
    status: 0,
  });
});
