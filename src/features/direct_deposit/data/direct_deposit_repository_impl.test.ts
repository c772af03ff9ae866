/*
 * Tests the repository together with the real client over a fake HTTP layer, so paths, bodies,
 * retries and the reading of records are covered in one go. Each test sets the shared `answer`
 * before it asks, and the fake gives it to every request until it is changed. Client, repository
 * and clock are made anew before each test. The cases fix which failure the caller sees, which
 * addresses count, and how figures and times are normalised.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DirectDepositFee } from '#/core/direct_deposit/direct_deposit_account';
import { NetworkFailure, ServerFailure, UnexpectedFailure, ValidationFailure } from '#/core/error/failures';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure, type HttpFailureKind } from '#/platform/http/http_client';
import { DirectDepositClient } from './direct_deposit_client';
import { DirectDepositRepositoryImpl } from './direct_deposit_repository_impl';

const btc = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
const eth = '0x52908400098527886E0F7030069857D2E4169EE7';
const unreachable = 'Could not reach Direct Deposit service';

/**
 * A string is the kind of failure to throw, an object is the response to give.
 */
let answer: FakeResponse | HttpFailureKind;
let http: FakeHttp;
let repository: DirectDepositRepositoryImpl;
beforeEach(() => {
  // Retries wait between attempts, so the clock is faked and the failure test moves it by hand.
  vi.useFakeTimers();
  answer = {};
  http = new FakeHttp(() => {
    if (typeof answer === 'string') {
      throw new HttpFailure(answer, answer);
    }
    return answer;
  });
  repository = new DirectDepositRepositoryImpl(new DirectDepositClient(http.clients, 'https://partner.test'));
});
afterEach(() => vi.useRealTimers());

/**
 * Serves the record as JSON and unwraps the result; a failed refresh fails the test with its
 * message. The id holds a slash and a space on purpose, to show that paths are encoded.
 */
async function refresh(record: object) {
  answer = { body: JSON.stringify(record) };
  const result = await repository.refresh('a/b c');
  return result.ok ? result.value : expect.fail(`${result.failure.message}`);
}

/**
 * Gives pairs of asset code and address, in the order in which the account lists them, so the
 * expectations below depend on that order too.
 */
async function addressesIn(record: object) {
  const { account } = await refresh(record);
  return account.addresses.map(({ address, asset }) => [asset.code, address]);
}

test('each question has its place', async () => {
  await repository.enable('Zx', 'App');
  await repository.armDetection('a/b c');
  await refresh({});
  answer = { body: '{"up":true}' };
  expect(await repository.checkHealth()).toBe(true);
  // The text "true" is not the boolean, so this answer counts as unhealthy.
  answer = { body: '{"up":"true"}' };
  expect(await repository.checkHealth()).toBe(false);
  // The slice leaves out the second health question, which would repeat the last entry.
  expect(http.requests.slice(0, 4).map(({ body, method, url }) => [method ?? 'GET', url, body])).toEqual([
    [
      'POST',
      expect.stringMatching(/\/partner\/users$/),
      '{"external_user_id":"Zx","zano_address":"Zx","label":"App"}',
    ],
    ['POST', expect.stringMatching(/\/partner\/users\/a%2Fb%20c\/expect-deposit$/), ''],
    ['GET', expect.stringMatching(/\/partner\/users\/a%2Fb%20c$/), ''],
    ['GET', expect.stringMatching(/\/partner\/health$/), ''],
  ]);
});

// The last column is the number of requests expected. A connection that never came about is tried
// three times in all; a slow answer, which may already have had its effect, and answers with an
// error status are not repeated. `1e999` is valid JSON but parses to Infinity, so it reaches the
// code as a number and is refused there.
test.each<[string, FakeResponse | HttpFailureKind, object, number]>([
  ['never left', 'connectionError', new NetworkFailure(unreachable), 3],
  ['was too slow', 'receiveTimeout', new NetworkFailure(unreachable), 1],
  ['has a reason', { status: 502, body: '{"error":"full"}' }, new ServerFailure('full', 502), 1],
  [
    'has an odd reason',
    { status: 500, body: '{"error":5,"message":"x"}' },
    new ServerFailure('Direct Deposit request failed for createUser', 500),
    1,
  ],
  [
    'came from somebody else',
    { body: '<html>' },
    new ServerFailure('Unexpected Direct Deposit response for createUser'),
    1,
  ],
  [
    'has a figure without end',
    { body: '{"min_swap_usd":1e999}' },
    new UnexpectedFailure('Could not enable Direct Deposit: RangeError: A figure without end'),
    1,
  ],
])('an answer that %s is told as it is', async (_, given, failure, requests) => {
  answer = given;
  // Not awaited yet: the retries hang on the faked clock, so awaiting here would never end. The
  // 900 ms moved next must cover all the waits between attempts.
  const asked = repository.enable('Zx', 'App');
  await vi.advanceTimersByTimeAsync(900);
  expect(await asked).toEqual({ ok: false, failure });
  expect(http.requests).toHaveLength(requests);
  // The same answers make the health check false instead of a failure, whether the request fails
  // or the body lacks `up`.
  const asking = repository.checkHealth();
  await vi.advanceTimersByTimeAsync(900);
  expect(await asking).toBe(false);
});

// The address is checked before the network is touched, so the list of requests stays empty.
test('nothing is asked without an address', async () => {
  const failure = new ValidationFailure('Missing wallet address for Direct Deposit.', 'zanoAddress');
  expect(await repository.enable('', 'App')).toEqual({ ok: false, failure });
  expect(http.requests).toEqual([]);
});

// Each case has a label, a record and the pairs that should be left. Keys may differ in case and
// in hyphen or underscore, and the address may stand bare or inside an object. One changed
// character, or one letter in another case, breaks the checksum and drops the address. A valid
// address under another chain's key is dropped as well.
test.each<[string, object, readonly (readonly [string, string])[]]>([
  [
    'under other names',
    { addresses: { btc, 'USDT-ETH': { address: eth }, usdc_eth: { value: eth }, ETH: '' } },
    [
      ['BTC', btc],
      ['USDT_ETH', eth],
      ['USDC_ETH', eth],
    ],
  ],
  ['after a number', { addresses: { eth: 5, ETH: eth } }, [['ETH', eth]]],
  ['in the record itself', { BTC: btc }, [['BTC', btc]]],
  ['a balance', { btc: '0.51', eth: { value: 2 } }, []],
  ['a wrong letter', { addresses: { BTC: btc.replace('w5', 'w6'), ETH: eth.replace('EE7', 'eE7') } }, []],
  ['of another chain', { addresses: { BTC: eth, ETH: btc, BCH: btc } }, []],
])('only addresses of their chain count: %s', async (_, record, addresses) => {
  expect(await addressesIn(record)).toEqual(addresses);
});

test('figures and swaps are read under each of their names', async () => {
  // Keys come in snake and camel case, and figures as text or numbers. 150.6 becomes 151 and 7.5
  // becomes 8. No floor is given, yet the fee has 0.3.
  const profile = await refresh({
    base_percent: '1.2',
    markupBps: 150.6,
    minSwapUsd: '7.5',
    recent_swaps: [
      { id: null, swap_id: 7, state: 'completed', amount: '0.5', created: 1_700_000_000 },
      {
        id: '',
        swap_id: 'x',
        txHash: 'ab',
        timestamp: 1_700_000_000_000,
        updated_at: '2026-01-01T00:00:00Z',
      },
      'none',
    ],
  });
  expect(profile.account).toMatchObject({
    userId: 'a/b c',
    minSwapUsd: 8,
    fee: new DirectDepositFee({ basePercent: 1.2, markupBps: 151, floorUsd: 0.3 }),
  });
  // The entry 'none' is dropped. A null id gives way to `swap_id`, but an empty one is kept.
  // Seconds are brought to milliseconds: 1_700_000_000 gains a factor of 1000, while
  // 1_700_000_000_000 stays as it is.
  expect(profile.swaps).toMatchObject([
    { id: '7', status: 'completed', fromAmount: 0.5, createdAt: 1_700_000_000_000, updatedAt: null },
    { id: '', settlementTxHash: 'ab', createdAt: 1_700_000_000_000, updatedAt: Date.UTC(2026, 0) },
  ]);
  // A numeric id becomes text, a minimum that cannot be read falls back to 5, and swaps that are
  // not a list do no harm to the account.
  expect((await refresh({ user_id: 5, min_swap_usd: 'x', swaps: {} })).account).toMatchObject({
    userId: '5',
    minSwapUsd: 5,
  });
});
