// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react';
import type { ReactElement, ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { RootView } from './root_view';
import { Router } from './router';
import { useIsTopRoute } from './use_route';
import { RouterContext } from './use_router';

// The tests search the whole document for buttons and for the focused element, so a tree left by
// one would be found by the next.
afterEach(cleanup);

/**
 * Shared by all tests and filled on each draw of a Page, so a test that counts draws has to empty
 * it first.
 */
const drawn: string[] = [];

/**
 * Calling useIsTopRoute makes it draw again when it gains or loses the top. The trailing space
 * parts its text from that of the next page.
 */
function Page({ name }: { name: string }) {
  const isTop = useIsTopRoute();
  drawn.push(name);
  return `${name}${isTop ? ' on top' : ''} `;
}

/**
 * Goes to "/" before the first draw, so `pages` needs an entry for it.
 */
function show(pages: Record<string, () => ReactNode>) {
  const router = new Router({
    routes: Object.entries(pages).map(([path, build]) => ({ path, name: path, build })),
    buildError: () => null,
  });
  router.go('/');
  const { container } = render(
    <RouterContext value={router}>
      <RootView />
    </RouterContext>,
  );
  const text = () => container.textContent?.trim();
  return { router, text };
}

test('a page that is still being loaded leaves the old one in sight', async () => {
  const loading = Promise.withResolvers<ReactElement>();
  const { router, text } = show({ '/': () => <Page name="home" />, '/late': () => loading.promise });
  await act(async () => router.go('/late'));
  // Without "on top", because the late route already is the top one although nothing of it is
  // drawn.
  expect(text()).toBe('home');
  await act(async () => loading.resolve(<Page name="late" />));
  await vi.waitFor(() => expect(text()).toBe('late on top'));
});

test('Tab counts for the page that is being loaded, and stays in the window meanwhile', async () => {
  const loading = Promise.withResolvers<ReactElement>();
  const { router } = show({ '/': () => <button type="button">Send</button>, '/late': () => loading.promise });
  // No key event is sent: focus on the last span under body stands for Tab having run past the
  // end.
  const pressTab = () => document.querySelector<HTMLElement>('body > span:last-child')?.focus();
  await act(async () => void router.push('/late'));
  pressTab();
  pressTab();
  expect(document.activeElement).toBe(document.body);
  const buttons = ['Back', 'Max', 'Review'].map((name) => (
    <button key={name} type="button">
      {name}
    </button>
  ));
  await act(async () => loading.resolve(<div>{buttons}</div>));
  // The two presses made during loading are counted: the first stands for Back, the second for
  // Max.
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('Max'));
  // From Review, the last button, going past the end comes round to the first.
  [...document.querySelectorAll('button')].at(-1)?.focus();
  pressTab();
  expect(document.activeElement?.textContent).toBe('Back');
});

test('Tab leads nowhere from a sheet that has nothing to press', async () => {
  const { router } = show({ '/': () => <button type="button">Send</button> });
  await act(async () => void router.present({ kind: 'overlay', name: 'sheet', build: () => 'What it is' }));
  // With nothing to press inside, focus lies on the sheet's own element, and Tab has to bring it
  // back there.
  const { activeElement: sheet } = document;
  expect(sheet?.textContent).toBe('What it is');
  document.querySelector<HTMLElement>('body > span:last-child')?.focus();
  expect(document.activeElement).toBe(sheet);
});

test('one that is closed before it was loaded never shows', async () => {
  const loading = Promise.withResolvers<ReactElement>();
  const { router, text } = show({ '/': () => <Page name="home" />, '/late': () => loading.promise });
  await act(async () => void router.push('/late'));
  await act(async () => router.pop());
  await act(async () => loading.resolve(<Page name="late" />));
  expect(text()).toBe('home on top');
});

test('a change above a page draws that page again only where it asks whether it is on top', async () => {
  const { router, text } = show({ '/': () => <Page name="home" />, '/next': () => 'next' });
  drawn.length = 0;
  await act(async () => void router.push('/next'));
  expect(text()).toBe('home next');
  await act(async () => void router.push('/next'));
  // The first push takes "home" from the top and draws it once. The second changes the routes
  // again, but its answer stays false, so no further entry follows.
  expect(drawn).toEqual(['home']);
  await act(async () => router.go('/'));
  await vi.waitFor(() => expect(text()).toBe('home on top'));
});
