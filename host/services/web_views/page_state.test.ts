import { expect, test } from 'vitest';
import type { WebViewState } from '#/platform/web_views/web_views';
import { PageState } from './page_state';

test('an address is told as it is, unless nobody could read it', () => {
  const told: WebViewState[] = [];
  const state = new PageState((now) => told.push(now));
  const name = `bank.test%E2%80%8B${'%C2%AD'.repeat(5457)}`;
  for (const url of [
    'https://shop.test/a?b#c',
    `https://bank.test/a?${'b'.repeat(2e6)}`,
    `https://${name}@thief.test/a`,
  ]) {
    state.change({ url });
    expect(state.now.url).toBe(url);
  }
  state.end();
  expect(told.map(({ url }) => url)).toEqual([
    'https://shop.test/a?b#c',
    'https://bank.test/a',
    'https://thief.test/',
  ]);
});

test('another site is told at once, also when a failure of its own comes first', () => {
  const told: string[] = [];
  const state = new PageState(({ url }) => told.push(url));
  state.change({ url: 'https://bank.test/' });
  state.fail('unreachable', 'https://thief.test/');
  state.change({ url: 'https://thief.test/ask', failure: null });
  state.end();
  expect(told).toEqual(['https://bank.test/', 'https://thief.test/ask']);
});

test.each([
  ['ERR_CACHE_MISS', 'expired'],
  ['ERR_CERT_DATE_INVALID', 'certificate'],
  ['ERR_NAME_NOT_RESOLVED', 'notFound'],
  ['ERR_CONNECTION_REFUSED', 'unreachable'],
])('what the browser calls %s is told as "%s"', (code, kind) => {
  const state = new PageState(() => {});
  const url = 'https://shop.test/';
  state.fail('unreachable', url);
  state.nameFailure({ url, text: `This page isn't working\n${code}` });
  state.end();
  expect(state.now.failure).toEqual({ kind, url, code });
});
