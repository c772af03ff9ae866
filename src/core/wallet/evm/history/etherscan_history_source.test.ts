import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHttp, type FakeResponse } from '#/platform/http/fake_http';
import { HttpFailure } from '#/platform/http/http_client';
import { ethIndexerEndpoints } from './eth_indexer_endpoint';
import { EtherscanHistorySource } from './etherscan_history_source';

const address = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const empty = { body: '{"status":"0","message":"No transactions found","result":[]}' };
const tooFast = {
  body: '{"status":"0","message":"NOTOK","result":"Max calls per sec rate limit reached (3/sec)"}',
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Gives the hosts that were asked, and says how the question ended. */
function sourceOver(answers: Readonly<Record<string, FakeResponse | HttpFailure>>) {
  const clock = new FakeClock();
  const asked: string[] = [];
  const http = new FakeHttp(({ url }) => {
    const { host } = new URL(url);
    asked.push(host);
    const answer = answers[host] ?? empty;
    if (answer instanceof HttpFailure) {
      throw answer;
    }
    return answer;
  });
  const source = EtherscanHistorySource.forNetwork(
    { clock, http: http.clients },
    'a key',
    'https://proxy.test/',
  );
  const ask = async () => {
    const outcome = source.nativeTxs(address, 1).then(
      () => 'answered',
      (error) => error.message,
    );
    await vi.runAllTimersAsync();
    return [asked.splice(0).map((host) => host.split('.')[host.startsWith('proxy') ? 0 : 1]), await outcome];
  };
  return { ask, clock, http };
}

const all = ['proxy', 'etherscan', 'blockscout'];

test('the nearest server is asked first, each in its own way', async () => {
  const { ask, http } = sourceOver({ 'proxy.test': { status: 404 } });
  expect(await ask()).toEqual([['proxy', 'etherscan'], 'answered']);
  const query = `module=account&action=txlist&address=${address}&page=1&offset=10&sort=desc`;
  expect(http.requests.map(({ url }) => url)).toEqual([
    `https://proxy.test/eth/history?${query}`,
    `https://api.etherscan.io/v2/api?chainid=1&${query}&apikey=a+key`,
  ]);
  expect(ethIndexerEndpoints('', '').map(({ name }) => name)).toEqual(['Blockscout']);
});

test.each([
  ['a time-out', new HttpFailure('receiveTimeout', ''), 1, true],
  ['a status of 500', { status: 500 }, 1, true],
  ['a status of 403', { status: 403 }, 1, false],
  ['what is no answer', { body: '<html>' }, 1, false],
  ['too many requests', { status: 429 }, 1, true],
  ['too many requests for a moment', { status: 429, headers: { 'retry-after': '2' } }, 2, true],
  ['too many requests for long', { status: 429, headers: { 'retry-after': '5' } }, 1, true],
  ['too many requests in a second', tooFast, 2, true],
])('after %s the next server is asked', async (_, answer, times, rests) => {
  const { ask, clock } = sourceOver({ 'proxy.test': answer });
  const first = Array(times).fill('proxy');
  expect(await ask()).toEqual([[...first, 'etherscan'], 'answered']);
  expect(await ask()).toEqual([[...(rests ? [] : first), 'etherscan'], 'answered']);
  clock.advance(30_000);
  expect(await ask()).toEqual([[...first, 'etherscan'], 'answered']);
});

test('when none answers, the last failure is told, and the last server is asked again', async () => {
  const down = { status: 502 };
  const hosts = ['proxy.test', 'api.etherscan.io', 'eth.blockscout.com'];
  const { ask } = sourceOver(Object.fromEntries(hosts.map((host) => [host, down])));
  const message = 'every history source failed, last: HttpFailure: HTTP 502';
  expect(await ask()).toEqual([all, message]);
  expect(await ask()).toEqual([['blockscout'], message]);

  const busy = sourceOver(Object.fromEntries(hosts.map((host) => [host, { status: 429 }])));
  await busy.ask();
  expect(await busy.ask()).toEqual([
    [],
    'every history source failed, last: EthHistoryUnavailableException: Rivevir Ovuvor proxy backing off after a rate limit or outage',
  ]);
});
