import { expect, test } from 'vitest';
import type { WebViewState } from '#/platform/web_views/web_views';
import { PageState } from './page_state';

test('an address is told as it is, unless nobody could read it', () => {
  const told: WebViewState[] = [];
  const state = new PageState((now) => told.push(now));
  for (const url of ['https://shop.test/a?b#c', `https://bank.test/a?${'b'.repeat(2e6)}`]) {
    state.change({ url });
    expect(state.now.url).toBe(url);
  }
  state.end();
  expect(told.map(({ url }) => url)).toEqual(['https://shop.test/a?b#c', 'https://bank.test/a']);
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
