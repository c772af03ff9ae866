import type { Page } from 'playwright-core';
import { launchBrowser } from '../e2e/driver/browser';
import { servePage } from '../e2e/driver/serve_page';
import type { Bench } from './bench';
import { costOfScrolling } from './cost_of_scrolling';
import { timeBusy } from './time_busy';

export default [
  {
    name: 'New state of a home with 200 tokens',
    unit: 'ms',
    allowed: 8,
    run: () =>
      withManyTokens(async (page) => {
        const count = 50;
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
        await refresh(page, 50);
        const before = await memory(page);
        await refresh(page, 500);
        return (await memory(page)) - before;
      }),
  },
] satisfies Bench[];

async function withManyTokens<T>(measure: (page: Page) => Promise<T>): Promise<T> {
  const [server, browser] = await Promise.all([servePage('bench/home_page'), launchBrowser()]);
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await page.goto(server.origin);
    await page.getByTestId('home_assets_expand').click();
    await page.evaluate(() => document.fonts.ready);
    return await measure(page);
  } finally {
    await browser.close();
    await server.close();
  }
}

/** Each is drawn before the next one. */
async function refresh(page: Page, times: number): Promise<void> {
  await page.evaluate(async (times) => {
    for (let time = 0; time < times; time += 1) {
      window.refreshHome?.();
      await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
    }
  }, times);
}

/** Megabytes that nothing could free. */
async function memory(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize / 1e6;
}
