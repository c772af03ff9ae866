import type { Page } from 'playwright-core';
import { launchBrowser } from '../e2e/driver/browser';
import { servePage } from '../e2e/driver/serve_page';

/** Measures a page of this folder on a screen as wide as a phone's. */
export async function withPage<T>(folder: string, measure: (page: Page) => Promise<T>): Promise<T> {
  const [server, browser] = await Promise.all([servePage(`bench/${folder}`), launchBrowser()]);
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await page.goto(server.origin);
    return await measure(page);
  } finally {
    await browser.close();
    await server.close();
  }
}
