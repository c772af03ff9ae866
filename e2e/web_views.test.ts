import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import type { PageSource } from '../host/page/host_server';
import { type Host, startHost } from '../host/start_host';
import { createCertificateAuthority } from '../host/testing/certificate_authority';
import { startServer } from '../practice/servers/start_server';
import { PracticeSite } from '../practice/sites/practice_site';
import { launchBrowser } from './driver/browser';
import { buildPage } from './driver/serve_page';
import { hasShippedBrowser, shippedBrowserProgram } from './driver/shipped_browser';
import { WebPageHand } from './driver/web_page_hand';

let folder: string;
let pageFiles: PageSource;
let host: Host;
const site = new PracticeSite();
let browser: Browser;
let page: Page;
let hand: WebPageHand;

async function start(): Promise<Host> {
  return startHost({
    projectFolder: folder,
    settings: {
      dataFolder: join(folder, 'data'),
      port: null,
      browser: hasShippedBrowser ? await shippedBrowserProgram() : null,
    },
    cloud: null,
    page: pageFiles,
    controls: { on: () => {} },
    log: console,
  });
}

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-web-views-'));
  await site.start();
  pageFiles = await buildPage('e2e/web_view_page');
  host = await start();
  browser = await launchBrowser();
});
afterAll(async () => {
  await browser.close();
  await host.stop();
  await site.stop();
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
  hand = new WebPageHand(page, (script) =>
    page.evaluate((script) => window.webViewPage.view?.evaluate(script), script),
  );
  return () => context.close();
});

/** As a system does that has no memory left. */
async function killProcessesOver(place: string): Promise<void> {
  for (const id of (await readdir('/proc')).filter((name) => /^\d+$/.test(name))) {
    const line = await readFile(`/proc/${id}/cmdline`, 'utf8').catch(() => '');
    if (line.includes(`--user-data-dir=${place}`) && !line.includes('--type=')) {
      process.kill(Number(id), 'SIGKILL');
    }
  }
}

const key = (name: string) => page.getByTestId(name);
const seen = () => page.evaluate(() => JSON.parse(JSON.stringify({ ...window.webViewPage, view: null })));

async function open(path: string): Promise<void> {
  await key('address').fill(site.page(`/${path}`));
  await key('address').press('Enter');
}

test('on a page people tap, write, choose, copy, scroll, connect, send a file and go back', async () => {
  await open('shop');
  await expect.poll(() => page.title()).toBe('Shop');
  await hand.tap('taps');
  await hand.tap('taps');
  await hand.says('taps').toBe('Tapped 2 times');

  await hand.tap('person');
  await expect.poll(() => hand.inside('document.activeElement.id')).toBe('person');
  const fingers = await page.context().newCDPSession(page);
  await page.keyboard.type('Ann ');
  await fingers.send('Input.imeSetComposition', { text: 'にほん', selectionStart: 3, selectionEnd: 3 });
  await hand.says('person').toBe('Ann にほん');
  await fingers.send('Input.insertText', { text: '日本' });
  await page.keyboard.press('Backspace');
  await hand.says('person').toBe('Ann 日');

  await hand.tap('coin');
  await key('sheet').getByText('Ethereum').tap();
  await hand.says('coin').toBe('Ethereum');
  await hand.tap('city');
  await expect.poll(() => hand.inside('document.activeElement.id')).toBe('city');
  await page.keyboard.type('ber');
  await hand.tap('city');
  await expect.poll(() => key('sheet').innerText()).toMatch(/^Berlin\s+Bern$/);
  await key('sheet').getByText('Bern').tap();
  await hand.says('city').toBe('Bern');
  await hand.tap('day');
  // What the browser opens there can't be reached by a test.
  await page.locator('input[type=date]').evaluate((picker: HTMLInputElement) => {
    picker.value = '2030-05-06';
    picker.dispatchEvent(new Event('change'));
  });
  await hand.says('day').toBe('2030-05-06');
  await hand.tap('copy');
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toMatch(/^bc1q/);
  await wait(100); // By now the advertisement would have put its own address there.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/^bc1q/);

  await hand.tap('connect');
  await hand.says('connect').toBe('answer to GET_WALLET_DATA');
  const origin = site.page('');
  // The advertisement is another site's, whatever lies around it.
  expect((await seen()).calls).toEqual([
    { values: ['inner'], origin: site.page('', '127.0.0.1'), isMainFrame: false },
    { values: ['GET_WALLET_DATA'], origin, isMainFrame: true },
  ]);

  const chooser = page.waitForEvent('filechooser');
  await hand.tap('picture');
  await (await chooser).setFiles({ name: 'a b.png', mimeType: 'image/png', buffer: Buffer.from('red') });
  await expect.poll(() => page.title()).toBe('a b.png: red');

  await hand.inside('scrollTo(0, 0)');
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: number[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: points.map((y) => ({ x: 9, y })) });
  await touch('touchStart', 700);
  for (let y = 680; y >= 300; y -= 20) {
    await touch('touchMove', y);
  }
  await wait(100); // A page that is still on its way would be stopped by the next tap.
  await touch('touchEnd');
  await expect.poll(() => hand.inside('scrollY')).toBeGreaterThan(300);

  await hand.tap('popup');
  await expect.poll(async () => (await seen()).windows).toEqual([`${origin}/shop?window`]);
  const links = { mail: 'mailto:shop@example.com', away: 'shop-app://paid', refused: `${origin}/refuse-me` };
  for (const [link, url] of Object.entries(links)) {
    await hand.tap(link);
    await expect.poll(async () => (await seen()).refused.at(-1)).toBe(url);
  }
  await hand.tap('next');
  await expect.poll(() => key('address').inputValue()).toBe(`${origin}/shop?next`);
  await expect.poll(async () => (await seen()).ended).toBe(2);
  await key('back').tap();
  await expect.poll(() => key('address').inputValue()).toBe(`${origin}/shop`);

  await key('clear').tap();
  await page.getByText('Everything is forgotten.').waitFor();
  await open('inner');
  await expect.poll(() => hand.inside('document.cookie')).toBe('visits=1');
});

test('a hostile page reaches neither host nor files, floods nobody and holds nobody back', async () => {
  const errors: Error[] = [];
  page.on('pageerror', (error) => errors.push(error));
  await page.evaluate(() => navigator.clipboard.writeText('my own'));
  await open(`hostile?port=${new URL(host.origin).port}`);
  await expect.poll(() => page.title()).toBe('You have won');
  const { answered, ...attempts } = (await hand.inside('attack()')) as Record<string, unknown>;
  expect(Object.keys(attempts).length).toBeGreaterThan(15);
  expect(Object.entries(attempts).filter(([, outcome]) => outcome !== 'nothing')).toEqual([]);
  expect(errors).toEqual([]);
  // The others of 5,000 never left the page.
  expect(answered).toBe(100);
  expect((await seen()).calls.length).toBe(100);
  expect((await seen()).windows).toEqual([]);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('my own');

  await hand.tap('apps');
  await wait(400); // It tries to open another app every 100 ms.
  expect((await seen()).refused).toEqual(['mailto:somebody@example.com']);

  for (const trap of ['dialogs', 'hang']) {
    await hand.tap(trap);
    if (trap === 'dialogs') {
      await key('sheet').getByText('OK').tap();
      await expect.poll(async () => (await seen()).dialogs.length).toBe(2);
    }
    // People who see nothing happen try again, by then the page hangs for sure.
    const leave = async () => {
      await page.evaluate((url) => window.webViewPage.view?.load(url), site.page('/shop'));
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

test('what fails says so and leaves nothing behind to touch; logins outlast a restart', async () => {
  const certified = await startServer(
    new PracticeSite(createCertificateAuthority().issue(['localhost', '127.0.0.1'])),
  );
  await key('address').fill(certified.page('/shop'));
  await key('address').press('Enter');
  await expect.poll(() => key('message').innerText()).toContain('certificate, ERR_CERT_AUTHORITY_INVALID');
  const { width } = await page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas);
  expect(width ?? 0).toBe(0);
  // In other browsers these letters lead on in spite of it.
  await page.locator('main > *').tap();
  await page.keyboard.type('thisisunsafe');
  await wait(300);
  expect(certified.requests).toEqual([]);

  await open('hostile');
  await expect.poll(() => page.title()).toBe('You have won');
  await hand.tap('bank');
  await expect.poll(() => site.requests).toContain('/never?your-bank');
  // The address is that of what people see.
  expect(await key('address').inputValue()).toBe(site.page('/hostile'));

  await page.evaluate(() => window.webViewPage.view?.stop());
  // Nor does anything else stand under the name of a page that has come and shows nothing yet.
  const pictureWidth = () => page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => canvas.width);
  expect(await pictureWidth()).toBeGreaterThan(0);
  const bank = site.page('/blank', '127.0.0.1');
  await page.evaluate((url) => window.webViewPage.view?.load(url), bank);
  await expect.poll(() => key('address').inputValue()).toBe(bank);
  await wait(300);
  expect(await pictureWidth()).toBe(0);
  await page.evaluate((url) => window.webViewPage.view?.load(url), site.page('/hostile'));
  await expect.poll(() => page.title()).toBe('You have won');
  await expect.poll(pictureWidth).toBeGreaterThan(0);

  await killProcessesOver(join(folder, 'data/web'));
  await expect.poll(() => key('message').innerText()).toContain('crashed');
  await key('reload').tap();
  await expect.poll(() => page.title()).toBe('You have won');

  await open('inner');
  const visits = async () => Number(String(await hand.inside('document.cookie')).replace('visits=', ''));
  await expect.poll(visits).toBeGreaterThan(0);
  const before = await visits();
  await host.stop();
  host = await start();
  await page.goto(host.address);
  await open('inner');
  await expect.poll(visits).toBe(before + 1);
});
