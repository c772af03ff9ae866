/*
 * Reads the browser's running totals over a DevTools session before and after the work and returns
 * what was added. The totals are in seconds, hence the factor: 0.012 s of script counts as 12 ms.
 */
import type { Page } from 'playwright-core';

const parts = ['ScriptDuration', 'LayoutDuration', 'RecalcStyleDuration'];

/** Milliseconds that the page spends on script, style and layout during the work. */
export async function timeBusy(page: Page, work: () => Promise<void>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  const busyMs = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.reduce((sum, { name, value }) => sum + (parts.includes(name) ? value * 1000 : 0), 0);
  };
  const before = await busyMs();
  await work();
  const time = (await busyMs()) - before;
  await session.detach();
  return time;
}
