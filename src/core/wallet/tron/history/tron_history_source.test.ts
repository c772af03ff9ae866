import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeHttp, type FakeRequest, type FakeResponse } from '#/platform/http/fake_http';
import { FailoverTronHistorySource } from './failover_tron_history_source';

const page: FakeResponse = { body: '{"success":true,"data":[],"meta":{"fingerprint":"next"}}' };

function sourceOver(answer: (request: FakeRequest) => FakeResponse, proxyBase = 'https://proxy.test/') {
  const http = new FakeHttp(answer);
  const clock = new FakeClock();
  const source = FailoverTronHistorySource.forNetwork({ clock, http: http.clients }, 'secret', proxyBase);
  const asked = () => http.requests.splice(0).map(({ headers, url }) => [url, headers?.['tron-pro-api-key']]);
  return { asked, clock, source };
}

const isProxy = ({ url }: FakeRequest) => url.startsWith('https://proxy.test');

test('a proxy that fails rests, while TronGrid answers', async () => {
  let isWell = true;
  const { asked, clock, source } = sourceOver((request) =>
    isProxy(request) && !isWell ? { status: 502 } : page,
  );
  expect(await source.transactions('T1')).toEqual({ records: [], fingerprint: 'next' });
  await source.tokenTransfers('T1', 'next');
  expect(asked()).toEqual([
    ['https://proxy.test/tron/txs?address=T1&limit=50', undefined],
    ['https://proxy.test/tron/token-txs?address=T1&limit=50&fingerprint=next', undefined],
  ]);
  isWell = false;
  await source.transactions('T1');
  await source.tokenTransfers('T1');
  expect(asked().slice(1)).toEqual([
    ['https://api.trongrid.io/v1/accounts/T1/transactions?limit=50', 'secret'],
    ['https://api.trongrid.io/v1/accounts/T1/transactions/trc20?limit=50', 'secret'],
  ]);
  isWell = true;
  clock.advance(120_000);
  await source.transactions('T1');
  expect(asked()).toHaveLength(1);
});

test.each([
  ['your key is suspended for 30 s', 30],
  ['suspended for 300s', 60],
  ['suspended for 0s', 1],
  ['', 5],
])('TronGrid says "%s"', async (body, seconds) => {
  const { asked, clock, source } = sourceOver(() => ({ status: 429, body }), '');
  await expect(source.transactions('T1')).rejects.toThrow(
    `TronGrid: rate limited (HTTP 429); pausing for ${seconds} s`,
  );
  clock.advance(seconds * 1000 - 1);
  asked();
  await expect(source.transactions('T1')).rejects.toThrow('TronGrid: rate limited until ');
  expect(asked()).toEqual([]);
  clock.advance(1);
  await source.transactions('T1').catch(() => {});
  expect(asked()).toHaveLength(1);
});
