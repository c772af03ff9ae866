/*
 * Measures what a page spends on running the TronWeb library as the app wraps it for its web
 * views. The library is read and wrapped in Node, then handed as text to an empty browser page,
 * where `timeScript` runs it.
 */
import { readFile } from 'node:fs/promises';
import { tronWebScript } from '#/features/dapps/tron/tron_web_bundle';
import { launchBrowser } from '../e2e/driver/browser';
import { pageWorldScript } from '../host/services/web_views/page_scripts';
import type { Bench } from './bench';

export default [
  {
    name: 'What TronWeb costs each document of a Tron wallet',
    unit: 'ms',
    allowed: 30,
    async run() {
      const library = await readFile('node_modules/tronweb/dist/TronWeb.js', 'utf8');
      const browser = await launchBrowser();
      try {
        const page = await browser.newPage();
        return await page.evaluate(timeScript, pageWorldScript([tronWebScript(library)], false));
      } finally {
        await browser.close();
      }
    },
  },
] satisfies Bench[];

/** Runs in the page. */
function timeScript(text: string): number {
  const start = performance.now();
  const script = Object.assign(document.createElement('script'), { textContent: text });
  // An inline script runs during the append, so its parsing and its run both fall between the two
  // clock readings.
  document.head.append(script);
  return performance.now() - start;
}
