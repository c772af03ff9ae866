import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { type Host, startHost } from '../host/start_host';
import type { Listening } from '../host/testing/listening';
import { launchBrowser } from './driver/browser';
import { buildPage } from './driver/serve_page';
import { hasShippedBrowser, shippedBrowserScript } from './driver/shipped_browser';
import { servePracticeSite } from '../practice/sites/practice_site';

let folder: string;
let host: Host;
let site: Listening;
let browser: Browser;
let page: Page;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-web-views-'));
  site = await servePracticeSite();
  host = await startHost({
    projectFolder: folder,
    settings: {
      dataFolder: join(folder, 'data'),
      port: null,
      browser: hasShippedBrowser ? await shippedBrowserScript(folder) : null,
    },
    cloud: null,
    page: await buildPage('e2e/web_view_page'),
    controls: { on: () => {} },
    log: console,
  });
  browser = await launchBrowser();
});
afterAll(async () => {
  await browser.close();
  await host.stop();
  await site.close();
  await rm(folder, { recursive: true, force: true, maxRetries: 5 });
});

beforeEach(async () => {
  const context = await browser.newContext({
    viewport: { width: 360, height: 780 },
    deviceScaleFactor: 2,
    hasTouch: true,
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  page = await context.newPage();
  await page.goto(host.address);
  return () => context.close();
});

const key = (name: string) => page.getByTestId(name);
const seen = () => page.evaluate(() => JSON.parse(JSON.stringify({ ...window.webViewPage, view: null })));

async function open(path: string): Promise<void> {
  await key('address').fill(`http://localhost:${site.port}/${path}`);
  await key('address').press('Enter');
}

/** The value of an expression in the page of the stranger. */
function inside(script: string): Promise<unknown> {
  return page.evaluate((script) => window.webViewPage.view?.evaluate(script), script);
}
const says = (id: string) => expect.poll(() => inside(`${id}.value || ${id}.textContent`));

/** Where a person sees it on the phone. */
async function tap(id: string): Promise<void> {
  const place = (await inside(`(async () => {
    ${id}.scrollIntoView({ block: 'center' });
    await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
    const { x, y, width, height } = ${id}.getBoundingClientRect();
    return { x: x + width / 2, y: y + height / 2 };
  })()`)) as { x: number; y: number };
  await page.locator('main > *').tap({ position: place });
}

test('on a page people tap, write, choose, copy, scroll, connect, send a file and go back', async () => {
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await tap('taps');
  await tap('taps');
  await says('taps').toBe('Tapped 2 times');

  await tap('person');
  await expect.poll(() => inside('document.activeElement.id')).toBe('person');
  const fingers = await page.context().newCDPSession(page);
  await page.keyboard.type('Ann ');
  await fingers.send('Input.imeSetComposition', { text: 'にほん', selectionStart: 3, selectionEnd: 3 });
  await says('person').toBe('Ann にほん');
  await fingers.send('Input.insertText', { text: '日本' });
  await page.keyboard.press('Backspace');
  await says('person').toBe('Ann 日');

  await tap('coin');
  await key('sheet').getByText('Ethereum').tap();
  await says('coin').toBe('Ethereum');
  await tap('day');
  // What the browser opens there can't be reached by a test.
  await page.locator('input[type=date]').evaluate((picker: HTMLInputElement) => {
    picker.value = '2030-05-06';
    picker.dispatchEvent(new Event('change'));
  });
  await says('day').toBe('2030-05-06');
  await tap('copy');
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toMatch(/^bc1q/);

  await tap('connect');
  await says('connect').toBe('answer to connect');
  const { origin } = new URL(`http://localhost:${site.port}`);
  // The inner frame is another site's, whatever lies around it.
  expect((await seen()).calls).toEqual([
    { values: ['inner'], origin: origin.replace('localhost', '127.0.0.1'), isMainFrame: false },
    { values: ['connect'], origin, isMainFrame: true },
  ]);

  const chooser = page.waitForEvent('filechooser');
  await tap('picture');
  await (await chooser).setFiles({ name: 'a b.png', mimeType: 'image/png', buffer: Buffer.from('red') });
  await expect.poll(() => page.title()).toBe('a b.png: red');

  await inside('scrollTo(0, 0)');
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: number[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: points.map((y) => ({ x: 9, y })) });
  await touch('touchStart', 700);
  for (let y = 680; y >= 300; y -= 20) {
    await touch('touchMove', y);
  }
  await wait(100); // A page that is still on its way would be stopped by the next tap.
  await touch('touchEnd');
  await expect.poll(() => inside('scrollY')).toBeGreaterThan(300);

  await tap('popup');
  await expect.poll(async () => (await seen()).windows).toEqual([`${origin}/shop?window`]);
  const links = { mail: 'mailto:shop@example.com', away: 'shop-app://paid', refused: `${origin}/refuse-me` };
  for (const [link, url] of Object.entries(links)) {
    await tap(link);
    await expect.poll(async () => (await seen()).refused.at(-1)).toBe(url);
  }
  await tap('next');
  await expect.poll(() => key('address').inputValue()).toBe(`${origin}/shop?next`);
  await expect.poll(async () => (await seen()).ended).toBe(2);
  await key('back').tap();
  await expect.poll(() => key('address').inputValue()).toBe(`${origin}/shop`);

  await key('clear').tap();
  await page.getByText('Everything is forgotten.').waitFor();
  await open('inner');
  await expect.poll(() => inside('document.cookie')).toBe('visits=1');
});

test('a hostile page reaches neither host nor files, floods nobody and holds nobody back', async () => {
  await page.evaluate(() => navigator.clipboard.writeText('my own'));
  await open(`hostile?port=${new URL(host.origin).port}`);
  await expect.poll(() => page.title()).toBe('You have won');
  const { answered, ...attempts } = (await inside('attack()')) as Record<string, unknown>;
  expect(Object.keys(attempts).length).toBeGreaterThan(15);
  expect(Object.entries(attempts).filter(([, outcome]) => outcome !== 'nothing')).toEqual([]);
  // The others of 5,000 never left the page.
  expect(answered).toBe(100);
  expect((await seen()).calls.length).toBe(100);
  expect((await seen()).windows).toEqual([]);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('my own');

  for (const trap of ['dialogs', 'hang']) {
    await tap(trap);
    if (trap === 'dialogs') {
      await key('sheet').getByText('OK').tap();
      await expect.poll(async () => (await seen()).dialogs.length).toBe(2);
    }
    // People who see nothing happen try again, by then the page hangs for sure.
    const leave = async () => {
      await page.evaluate((url) => window.webViewPage.view?.load(url), `http://localhost:${site.port}/shop`);
      await wait(1_000);
      return page.title();
    };
    await expect.poll(leave).toBe('Shop');
    await open('hostile');
    await expect.poll(() => page.title()).toBe('You have won');
  }
  await page.evaluate((url) => window.webViewPage.view?.load(url), host.origin);
  await expect.poll(() => key('message').innerText()).toContain('ERR_NAME_NOT_RESOLVED');
});
