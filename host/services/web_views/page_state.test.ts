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
