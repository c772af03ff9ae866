/*
 * Builds the test page with Vite, keeps the resulting files in a map and answers the browser's
 * requests from it. The build runs once; the returned function can then open any number of pages
 * from the same files.
 */
import { fileURLToPath } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';

const folder = fileURLToPath(new URL('.', import.meta.url));
const types = new Map([
  ['html', 'text/html'],
  ['js', 'text/javascript'],
  ['css', 'text/css'],
]);

/** Builds this folder's page in memory; the answer opens it without any server. */
export async function buildNavigationPage(): Promise<(browser: Browser) => Promise<Page>> {
  const output = await build({
    root: folder,
    configFile: fileURLToPath(new URL('../../vite.config.ts', import.meta.url)),
    publicDir: false,
    logLevel: 'error',
    build: { write: false },
  });
  // Keys start with a slash so that they equal the pathname of a request.
  const files = new Map(
    (output as Rolldown.RolldownOutput).output.map((file) => [
      `/${file.fileName}`,
      file.type === 'chunk' ? file.code : file.source,
    ]),
  );
  return async (browser) => {
    const page = await browser.newPage({ viewport: { width: 390, height: 780 }, hasTouch: true });
    // Must be in place before goto, or the first request would look for a real server on
    // localhost.
    await page.route('**', async (route) => {
      const { pathname } = new URL(route.request().url());
      const name = pathname === '/' ? '/index.html' : pathname;
      await route.fulfill({
        status: files.has(name) ? 200 : 404,
        body: Buffer.from(files.get(name) ?? ''),
        contentType: types.get(name.split('.').at(-1) ?? ''),
      });
    });
    await page.goto('http://localhost/');
    return page;
  };
}
