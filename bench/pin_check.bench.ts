/*
 * Measures a PIN check in a real browser, both its time and the longest gap between frames while
 * it runs. `checkPin` serves the hasher as a module, imports it in a page and hands it to
 * `timeCheck`. Both benches make a run of their own and take one of the two results.
 */
import { launchBrowser } from '../e2e/driver/browser';
import { servePage } from '../e2e/driver/serve_page';
import { openingPath } from '../host/page/host_server';
import type { Bench } from './bench';

type PinModule = typeof import('#/core/security/pin_hasher');

export default [
  {
    name: 'PIN check against three records',
    unit: 'ms',
    allowed: 200,
    run: async () => (await checkPin()).time,
  },
  {
    name: 'Longest time without a frame during a PIN check',
    unit: 'ms',
    allowed: 50,
    run: async () => (await checkPin()).longestFrame,
  },
] satisfies Bench[];

async function checkPin() {
  const [server, browser] = await Promise.all([
    servePage('src/core/security', 'pin_hasher.ts'),
    launchBrowser(),
  ]);
  try {
    const page = await browser.newPage();
    await page.goto(`${server.origin}${openingPath}`);
    // The handle keeps the module in the page, where `timeCheck` gets it as its argument.
    const module = await page.evaluateHandle<PinModule>('import("/module.js")');
    return await module.evaluate(timeCheck);
  } finally {
    await browser.close();
    await server.close();
  }
}

/** Runs in the page. */
async function timeCheck({ PinHasher }: PinModule) {
  const hasher = new PinHasher();
  const record = await hasher.hash('123456');

  let longestFrame = 0;
  let lastFrame = await new Promise(requestAnimationFrame);
  // Asks for the next frame each time and keeps the latest id, which is the one to cancel at the
  // end.
  let frame = requestAnimationFrame(function measure(now) {
    longestFrame = Math.max(longestFrame, now - lastFrame);
    lastFrame = now;
    frame = requestAnimationFrame(measure);
  });
  const start = performance.now();
  // The PIN differs from the stored one in its last digit, so none of the three records matches
  // and all are checked.
  await Promise.all([record, record, record].map((stored) => hasher.verify('123457', stored)));
  const time = performance.now() - start;
  // `measure` was asked for earlier and runs first in this frame, so a gap at the end of the check
  // still counts.
  await new Promise(requestAnimationFrame);
  cancelAnimationFrame(frame);
  return { time, longestFrame };
}
