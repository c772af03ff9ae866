/*
 * Bundles a folder with Vite once and keeps the output in a map from path to content, which all
 * pages opened from it share. Requests of such a page are answered from that map, then from the
 * assets folder, else with 404.
 */
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { Browser, BrowserContextOptions, Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';

const project = fileURLToPath(new URL('../../', import.meta.url));
const types = new Map([
  ['html', 'text/html'],
  ['js', 'text/javascript'],
  ['css', 'text/css'],
  ['svg', 'image/svg+xml'],
]);

/** Builds the page of a folder in memory; the answer opens it, with the app's own assets, without any server. */
export async function buildPage(
  folder: string,
): Promise<(browser: Browser, options: BrowserContextOptions) => Promise<Page>> {
  const output = await build({
    root: `${project}${folder}`,
    configFile: `${project}vite.config.ts`,
    publicDir: false,
    logLevel: 'error',
    build: { write: false, chunkSizeWarningLimit: 5000 },
  });
  const files = new Map<string, string | Uint8Array>(
    (output as Rolldown.RolldownOutput).output.map((file) => [
      `/${file.fileName}`,
      file.type === 'chunk' ? file.code : file.source,
    ]),
  );
  // A built file wins over an asset of the same path. Names begin with a slash, so "/a.svg" is
  // looked for as assets/a.svg.
  const read = (name: string) => {
    const asset = `${project}assets${name}`;
    return files.get(name) ?? (existsSync(asset) ? readFileSync(asset) : null);
  };
  return async (browser, options) => {
    const page = await browser.newPage(options);
    // Has to stand before `goto`, or the first request would already go out to localhost.
    await page.route('**', async (route) => {
      const { pathname } = new URL(route.request().url());
      const name = pathname === '/' ? '/index.html' : pathname;
      const body = read(name);
      await route.fulfill({
        status: body === null ? 404 : 200,
        body: Buffer.from(body ?? ''),
        contentType: types.get(name.split('.').at(-1) ?? ''),
      });
    });
    await page.goto('http://localhost/');
    return page;
  };
}
