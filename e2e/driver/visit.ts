import type { App } from './app';

/** From the page of the browser, where an address is typed. */
export async function visit(app: App, url: string): Promise<void> {
  await app.key('browser_url_field').fill(url);
  await app.key('browser_url_field').press('Enter');
}

/** Back to the page of the browser, where the next address can be typed. */
export async function leavePage(app: App): Promise<void> {
  await app.key('browser_leave').tap();
  await app.key('browser_leave').waitFor({ state: 'detached' });
}
