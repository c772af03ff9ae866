import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import type { HostServer } from '../host/page/host_server';
import { launchBrowser } from './driver/browser';
import { codeVideo } from './driver/code_video';
import { servePage } from './driver/serve_page';

const pairing = 'wc:8a5e5bdc@2';
const payment = 'bitcoin:BC1QAR0SRRR7XFKVY5L643LYDNW9RE59GTZZWF5MDQ?amount=0.5';

let folder: string;
let server: HostServer;
let withCamera: Browser;
let withoutCamera: Browser;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-codes-'));
  const camera = join(folder, 'codes.y4m');
  await writeFile(camera, codeVideo([pairing, payment], 2));
  [server, withCamera, withoutCamera] = await Promise.all([
    servePage('e2e/address_page'),
    launchBrowser({ camera }),
    launchBrowser(),
  ]);
});

afterAll(async () => {
  await Promise.all([withCamera.close(), withoutCamera.close()]);
  await server.close();
  await rm(folder, { recursive: true });
});

async function openPage(browser: Browser): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(`${error}`));
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
  onTestFinished(async () => {
    await page.close();
    expect(errors).toEqual([]);
  });
  await page.goto(server.origin);
  return page;
}
const messages = (page: Page) =>
  page.evaluate(() => [...window.seen.messages].map((bar) => (bar as { message: string }).message));
const scanned = (page: Page) => expect.poll(() => page.evaluate(() => window.seen.result));

test('a code that is no address is refused once, the next one closes the scanner', async () => {
  const page = await openPage(withCamera);
  await page.getByTestId('scan').tap();
  await scanned(page).toMatchObject({ address: payment.slice(8, 50).toLowerCase(), amount: '0.5' });
  expect(await messages(page)).toEqual([
    'This is a WalletConnect code for connecting a dApp, not an address.',
  ]);
});

test('the enlarged code can be read from a photo, also without a camera', async () => {
  const page = await openPage(withoutCamera);
  const small = page.getByTestId('enlarge');
  await small.tap();
  const close = page.getByTestId('fullscreen_qr_close');
  await close.waitFor();
  await page.waitForFunction(() => document.getAnimations().length === 0);
  expect(await page.evaluate(() => window.seen.brightness())).toBe(1);
  const photo = { name: 'photo.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await close.tap();
  await close.waitFor({ state: 'detached' });
  expect(await page.evaluate(() => window.seen.brightness())).toBe(null);
  expect(
    await small.evaluate((card) => [getComputedStyle(card).opacity, card === document.activeElement]),
  ).toEqual(['1', true]);

  await page.getByTestId('scan').tap();
  await page.getByRole('alert').waitFor();
  const choose = async (file: typeof photo) => {
    const chooser = page.waitForEvent('filechooser');
    await page.getByTestId('scan_photo').tap();
    await (await chooser).setFiles(file);
  };
  await choose({ ...photo, buffer: Buffer.from('no picture') });
  await expect.poll(() => messages(page)).toEqual(['No QR code found in that image.']);
  await choose(photo);
  await scanned(page).toMatchObject({ address: await page.evaluate(() => window.seen.address) });
});

test('an address can be typed', async () => {
  const page = await openPage(withoutCamera);
  await page.getByTestId('scan').tap();
  await page.getByTestId('scan_enter_address').tap();
  const use = page.getByTestId('scan_use_address');
  await page.keyboard.type('  \n');
  expect(await use.isDisabled()).toBe(true);
  await page.keyboard.type('@alice \n');
  await scanned(page).toMatchObject({ address: '@alice', problem: null });
});

test('an address follows the room that it has, and nothing of it is cut off', async () => {
  const page = await openPage(withoutCamera);
  await page.evaluate(() => document.fonts.ready);
  const shownIn = (width: number) =>
    page.getByTestId('room').evaluate(async (room, width) => {
      room.style.width = `${width}px`;
      await new Promise((drawn) => requestAnimationFrame(() => requestAnimationFrame(drawn)));
      return ['line', 'full'].map((key) => {
        const text = room.querySelector(`[data-key=${key}] > *`);
        return text && text.scrollWidth <= text.clientWidth ? text.textContent : 'cut off';
      });
    }, width);

  const { address } = await page.evaluate(() => window.seen);
  const lengths = [];
  for (const width of [110, 173, 250, 337]) {
    const [line, full] = await shownIn(width);
    const [, start = '', end = ''] = /^(.{4,})…(.{4,})$/.exec(line ?? '') ?? [];
    expect([line, full]).toEqual([`${start}…${end}`, address]);
    expect(address.slice(12).startsWith(start) && address.endsWith(end)).toBe(true);
    expect(start.length).toBe(end.length);
    lengths.push(start.length);
  }
  expect(lengths).toEqual([...new Set(lengths)].sort((a, b) => a - b));
  expect(await shownIn(1000)).toEqual([address, address]);
});
