/*
 * Tests `JsonService` with scripted answers and fake timers. Each request takes the next entry of
 * `answers`: a text is thrown as a failure of that kind, an object is returned as the reply. Once
 * the list is used up, every further request fails with 'connectionError'.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure, type HttpFailureKind } from '#/platform/http/http_client';
import { NetworkException, ServerException } from '../error/exceptions';
import { JsonService } from './json_service';

const texts = {
  name: 'Swap',
  notConfigured: 'not configured',
  unreachable: 'unreachable',
  timedOut: 'timed out',
  refused: 'refused',
};

let answers: (FakeResponse | HttpFailureKind)[];
let http: FakeHttp;
let service: JsonService;
beforeEach(() => {
  vi.useFakeTimers();
  answers = [];
  http = new FakeHttp(() => {
    const answer = answers.shift() ?? 'connectionError';
    if (typeof answer === 'string') {
      throw new HttpFailure(answer, answer);
    }
    return answer;
  });
  service = new JsonService(http.clients, 'https://swaps.example', texts);
});
afterEach(() => vi.useRealTimers());

async function ask() {
  const asked = service.ask('quotes', { url: '/quotes' }).catch((error: unknown) => error);
  // Covers both pauses, 300 and 600 ms, so a call that is repeated to the end has settled by now.
  await vi.advanceTimersByTimeAsync(900);
  return asked;
}

test('a request that never left goes out three times', async () => {
  answers = ['connectTimeout', 'connectionError', { body: '{"amount":12345678901234567890}' }];
  expect(await ask()).toEqual({ status: 200, body: { amount: 12345678901234567890n } });
  // The list is empty now, so this call fails three times. With the three requests of the first
  // call that makes six.
  expect(await ask()).toEqual(new NetworkException('unreachable'));
  expect(http.requests).toHaveLength(6);
});

// The text under `error` goes before the one under `message`. An `error` that is there but is no
// text, such as 5, still hides the message, and the general sentence for a refusal is used.
test.each<[string, FakeResponse | HttpFailureKind, Error]>([
  ['no answer in time', 'receiveTimeout', new NetworkException('timed out')],
  ['a reason', { status: 503, body: '{"error":"full","message":"x"}' }, new ServerException('full', 503)],
  ['a message', { status: 400, body: '{"message":"too small"}' }, new ServerException('too small', 400)],
  ['an odd reason', { status: 400, body: '{"error":5,"message":"x"}' }, new ServerException('refused', 400)],
  ['no words', { status: 503 }, new ServerException('refused', 503)],
  ['a bad certificate', 'badCertificate', new ServerException('refused')],
])('after %s it doesn’t ask again', async (_, answer, error) => {
  answers = [answer];
  expect(await ask()).toEqual(error);
  expect(http.requests).toHaveLength(1);
});

test('without an address nothing is asked', async () => {
  service = new JsonService(http.clients, '', texts);
  expect(await ask()).toEqual(new ServerException('not configured'));
  expect(http.requests).toEqual([]);
});
