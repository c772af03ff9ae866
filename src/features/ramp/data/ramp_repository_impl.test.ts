/*
 * Tests the repository together with the real proxy and observer clients; only the HTTP layer is
 * fake. Each test queues answers by URL path, calls the repository through `asked`, and compares
 * the value or failure, often along with the requests that were sent. Timers are faked, so waiting
 * takes no real time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Failure, NetworkFailure, ServerFailure } from '#/core/error/failures';
import type { Result } from '#/core/error/result';
import { loadSettings } from '#/features/swap/testing/load_settings';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure, type HttpFailureKind } from '#/platform/http/http_client';
import { RampRequestFailure, RampUnavailableFailure } from '../domain/ramp_failures';
import type { RampSessionRequest } from '../domain/ramp_repository';
import { IpObserverClient } from './ip_observer_client';
import { RampProxyClient } from './ramp_proxy_client';
import { RampRepositoryImpl } from './ramp_repository_impl';

/**
 * The escaped slash in the signature must come through URL parsing unchanged, since the session is
 * expected to hold this very text.
 */
const page = 'https://buy.moonpay.example/?signature=a%2Fb';
const returnUrl = 'https://wallet.example/done';
/**
 * The fraction of `exp` and the extra field are there to be lost: the observer client cuts to
 * 1800000000 and passes on three fields.
 */
const statement = { ip: '2001:db8::1', exp: 1_800_000_000.9, sig: 'c2ln', more: 1 };

const request: RampSessionRequest = {
  flow: 'buy',
  currencyCode: 'btc',
  assetId: 'bitcoin:native',
  walletAddress: 'bc1q',
  fiat: 'eur',
  amount: '50',
  externalTransactionId: 'a/b c',
};

/**
 * Answers wait in a queue for each path. A word instead of a response is the kind of failure to
 * throw.
 */
let answers: Record<string, (FakeResponse | HttpFailureKind)[]>;
let http: FakeHttp;
let observerUrl: string;
let repository: RampRepositoryImpl;

beforeEach(async () => {
  vi.useFakeTimers();
  // The page hosts come from the settings, so without this the host check would not know the page
  // used here.
  await loadSettings({ MOONPAY_PAGE_HOSTS: 'buy.moonpay.example' });
  answers = {};
  observerUrl = '';
  http = new FakeHttp(({ url }) => {
    // `shift` uses up one answer for each request. A path with no queue, or an empty one, fails as
    // `connectionError`.
    const answer = answers[new URL(url).pathname]?.shift() ?? 'connectionError';
    if (typeof answer === 'string') {
      throw new HttpFailure(answer, answer);
    }
    return answer;
  });
  repository = new RampRepositoryImpl({
    proxy: new RampProxyClient(http.clients, 'https://proxy.example'),
    observer: new IpObserverClient(http.clients, () => observerUrl),
  });
});
afterEach(() => vi.useRealTimers());

const json = (body: unknown, status = 200) => ({ status, body: JSON.stringify(body) });

async function asked<T>(result: Promise<Result<T>>): Promise<T | Failure> {
  // The call is already under way when it gets here. Moving the faked clock before awaiting lets a
  // call that is sent several times come to its end; awaiting first could wait for a timer that
  // nobody moves.
  await vi.advanceTimersByTimeAsync(900);
  const answer = await result;
  return answer.ok ? answer.value : answer.failure;
}

// Three sessions meet three observers: a good statement, one whose `exp` is text, and a timeout.
// Each time the page is still asked for, the last two times without `ipAttestation`.
test('has a page made, with the observer’s word where there is one', async () => {
  // The spaces around the address are trimmed by the client.
  observerUrl = ' https://observer.example/ip ';
  answers = {
    '/ip': [json(statement), json({ ...statement, exp: 'soon' }), 'receiveTimeout'],
    '/ramp/moonpay/url': [0, 1, 2].map(() => json({ url: page, returnUrl })),
  };
  expect(await asked(repository.openSession(request))).toEqual(
    expect.objectContaining({ ...request, url: page, returnUrl }),
  );
  await asked(repository.openSession(request));
  await asked(repository.openSession(request));
  const [attested, ...others] = http.requests
    .filter(({ method }) => method === 'POST')
    .map(({ body }) => body);
  // `assetId` stays in the session but isn't sent to the proxy.
  const { assetId: _, ...order } = request;
  expect(JSON.parse(attested ?? '')).toEqual({
    ...order,
    ipAttestation: { ip: '2001:db8::1', exp: 1_800_000_000, sig: 'c2ln' },
  });
  expect(others.map((body) => JSON.parse(body))).toEqual([order, order]);
  expect(
    http.requests.filter(({ url }) => url.endsWith('/ip')).map(({ addressFamily }) => addressFamily),
  ).toEqual([6, 6, 6]);
});

// The host is compared with its port, so ":8443" makes it another one. Before an "@" stands only a
// user name, so that row's host is "evil.example". In the last two rows the page itself passes,
// and the return address is what stops it.
test.each([
  ['another host', { url: 'https://moonpay.example.evil/', returnUrl }, 'non-MoonPay URL'],
  ['nobody’s certificate', { url: 'http://buy.moonpay.example/', returnUrl }, 'non-MoonPay URL'],
  ['another port', { url: 'https://buy.moonpay.example:8443/', returnUrl }, 'non-MoonPay URL'],
  ['a host in the name', { url: 'https://buy.moonpay.example@evil.example/', returnUrl }, 'non-MoonPay URL'],
  ['no page', { url: 5, returnUrl }, 'non-MoonPay URL'],
  ['no way back', { url: page, returnUrl: 'wallet:done' }, 'no return URL'],
  ['itself as the way back', { url: `${page}&depositWalletAddress=thief`, returnUrl: page }, 'no return URL'],
])('opens no page on %s', async (_, answer, reason) => {
  answers = { '/ramp/moonpay/url': [json(answer)] };
  expect(await asked(repository.openSession(request))).toEqual(
    new ServerFailure(
      `Unreadable ramp answer: The proxy sent ${reason === 'no return URL' ? reason : `a ${reason}`}`,
    ),
  );
});

const order = { flow: 'buy', externalTransactionId: 'a/b c', state: 'processing' };
/**
 * The id "a/b c" as it must appear in the path, with slash and space escaped.
 */
const path = '/ramp/moonpay/orders/a%2Fb%20c';

test('an order that MoonPay doesn’t know yet is no failure, and another order is no answer', async () => {
  // In order: not known yet, another id, and another flow under the right id. Only the 404 gives
  // null; the others are failures.
  const answersOf = [
    json({}, 404),
    json({ ...order, externalTransactionId: 'b' }),
    json({ ...order, flow: 'sell' }),
  ];
  answers = { [path]: [...answersOf, json(order)] };
  const ask = () => asked(repository.order('a/b c', 'buy'));
  const another = new ServerFailure('Unreadable ramp order: The proxy sent another order');
  // The calls are awaited one after another, so each takes the next answer from the queue.
  expect([await ask(), await ask(), await ask()]).toEqual([null, another, another]);
  expect(await ask()).toMatchObject(order);
  expect(http.requests[0]?.url).toBe(`https://proxy.example${path}?flow=buy`);
});

// The last column counts the requests: a failed connection is tried three times, while a timeout
// or a refusal is sent once. An empty `error` gives way to the service's own text, and a missing
// code to "invalid_request".
test.each<[string, (FakeResponse | HttpFailureKind)[], Failure, number]>([
  ['no such service', [json({ error: 'off' }, 404)], new RampUnavailableFailure('off'), 1],
  [
    'a refusal',
    [json({ error: 'too small', code: 'invalid_amount' }, 400)],
    new RampRequestFailure('too small', 'invalid_amount'),
    1,
  ],
  [
    'a refusal without a code',
    [json({ error: '' }, 400)],
    new RampRequestFailure('Ramp request failed', 'invalid_request'),
    1,
  ],
  ['a broken gateway', [{ status: 502, body: '<html>' }], new ServerFailure('Ramp request failed', 502), 1],
  ['a list', [json([])], new ServerFailure('Ramp config returned a non-object body', 200), 1],
  [
    'no money',
    [json({ environment: 'production' })],
    new ServerFailure('Unreadable ramp answer: Ramp config has no fiat'),
    1,
  ],
  ['silence', ['receiveTimeout'], new NetworkFailure('The ramp service timed out'), 1],
  ['no way there', [], new NetworkFailure('Could not reach the ramp service'), 3],
])('%s', async (_, given, failure, requests) => {
  answers = { '/ramp/moonpay/config': given };
  // `toStrictEqual` compares classes as well, so a failure of another type with the same fields
  // would not pass.
  expect(await asked(repository.config('eur'))).toStrictEqual(failure);
  expect(http.requests).toHaveLength(requests);
});
