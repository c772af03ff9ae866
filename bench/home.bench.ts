/*
 * Measures what a home with many tokens costs: time for a new state, time for a scrolled frame,
 * and memory that stays in use. Each run opens the page through `withManyTokens`, which unfolds
 * the list of assets first. Two of the benches then drive the page through `window.refreshHome`,
 * one refresh to a frame.
 */
import type { Page } from 'playwright-core';
import type { Bench } from './bench';
import { costOfScrolling } from './cost_of_scrolling';
import { timeBusy } from './time_busy';
import { withPage } from './with_page';

export default [
  {
    name: 'New state of a home with 200 tokens',
    unit: 'ms',
    allowed: 8,
    run: () =>
      withManyTokens(async (page) => {
        const count = 50;
        // Five refreshes go untimed, so that the first, slower ones don't count. The time of the
        // next 50 is then divided by 50.
        await refresh(page, 5);
        return (await timeBusy(page, () => refresh(page, count))) / count;
      }),
  },
  {
    name: 'Script and layout for a frame of that home',
    unit: 'ms',
    allowed: 8,
    run: () => withManyTokens(costOfScrolling),
  },
  {
    name: 'Memory that 500 refreshes of it leave',
    unit: 'MB',
    allowed: 2,
    run: () =>
      withManyTokens(async (page) => {
        // What is set up once, such as caches, should be there before the first reading, or it
        // would count as a leak.
        await refresh(page, 50);
        const before = await memory(page);
        await refresh(page, 500);
        return (await memory(page)) - before;
      }),
  },
] satisfies Bench[];

function withManyTokens<T>(measure: (page: Page) => Promise<T>): Promise<T> {
  return withPage('home_page', async (page) => {
    await page.getByTestId('home_assets_expand').click();
    await page.evaluate(() => document.fonts.ready);
    return measure(page);
  });
}

/** Each is drawn before the next one. */
async function refresh(page: Page, times: number): Promise<void> {
  await page.evaluate(async (times) => {
    for (let time = 0; time < times; time += 1) {
      window.refreshHome?.();
      // The timeout is set within the frame and runs as a later task, when the frame has been
      // drawn.
      await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
    }
  }, times);
}

/** Megabytes that nothing could free. */
async function memory(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  // Without this, garbage that merely waits for its collection would count as well.
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize / 1e6;
}
