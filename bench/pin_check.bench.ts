import { fileURLToPath } from 'node:url';
import type { Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import { launchBrowser } from '../e2e/driver/browser';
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
  const browser = await launchBrowser();
  try {
    const page = await browser.newPage();
    await servePinHasher(page);
    const module = await page.evaluateHandle<PinModule>('import("/pin_hasher.js")');
    return await module.evaluate(timeCheck);
  } finally {
    await browser.close();
  }
}

/** Runs in the page. */
async function timeCheck({ PinHasher }: PinModule) {
  const hasher = new PinHasher();
  const record = await hasher.hash('123456');

  let longestFrame = 0;
  let lastFrame = await new Promise(requestAnimationFrame);
  let frame = requestAnimationFrame(function measure(now) {
    longestFrame = Math.max(longestFrame, now - lastFrame);
    lastFrame = now;
    frame = requestAnimationFrame(measure);
  });
  const start = performance.now();
  await Promise.all([record, record, record].map((stored) => hasher.verify('123457', stored)));
  const time = performance.now() - start;
  await new Promise(requestAnimationFrame);
  cancelAnimationFrame(frame);
  return { time, longestFrame };
}

/** Browsers offer their cryptography to pages of this origin without a certificate. */
async function servePinHasher(page: Page): Promise<void> {
  const [output] = (await build({
    configFile: false,
    logLevel: 'warn',
    resolve: { alias: { '#/': fileURLToPath(new URL('../src/', import.meta.url)) } },
    build: {
      write: false,
      lib: {
        entry: fileURLToPath(new URL('../src/core/security/pin_hasher.ts', import.meta.url)),
        formats: ['es'],
      },
    },
  })) as Rolldown.RolldownOutput[];
  const script = output?.output[0].code ?? '';
  await page.route('http://localhost/', (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  await page.route('http://localhost/pin_hasher.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: script }),
  );
  await page.goto('http://localhost/');
}
