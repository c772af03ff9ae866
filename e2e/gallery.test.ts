import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { launchBrowser } from './driver/browser';
import { buildPage } from './driver/build_page';
import { findOverflow } from './driver/find_overflow';

let browser: Browser;
let page: Page;
const errors: string[] = [];

beforeAll(async () => {
  const [open, launched] = await Promise.all([buildPage('src/design_system/gallery'), launchBrowser()]);
  browser = launched;
  page = await open(browser, { viewport: { width: 1200, height: 900 }, hasTouch: true });
  page.on('pageerror', (error) => errors.push(`${error}`));
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
});
afterAll(() => browser.close());
beforeEach(() => {
  errors.length = 0;
});

async function show(settings: Record<string, string>): Promise<void> {
  await page.goto(`http://localhost/?${new URLSearchParams(settings)}`);
  await page.evaluate(() => document.fonts.ready);
}
const screen = (accent: string) => page.locator(`[data-screen=${accent}]`);

test.each([
  { width: '320', textScale: '1.3', direction: 'ltr' },
  { width: '360', textScale: '1', direction: 'ltr' },
  { width: '412', textScale: '1', direction: 'rtl' },
])('every component fits its screen: $width wide, text scale $textScale', async (settings) => {
  await show(settings);
  const names = await page.getByLabel('page').locator('option').allTextContents();
  expect(names).not.toEqual([]);
  for (const name of names) {
    await show({ ...settings, page: name });
    expect({ name, overflow: await findOverflow(page, '[data-screen]'), errors }).toEqual({
      name,
      overflow: [],
      errors: [],
    });
  }
});

test('design colours take the accent around them', async () => {
  await show({ page: 'theme' });
  const colors = (accent: string) =>
    screen(accent)
      .locator('[data-tint]')
      .evaluateAll((samples) =>
        samples.map((sample) => {
          const context = new OffscreenCanvas(1, 1).getContext('2d');
          if (!context) {
            throw new Error('No canvas');
          }
          context.fillStyle = getComputedStyle(sample).backgroundColor;
          context.fillRect(0, 0, 1, 1);
          return [...context.getImageData(0, 0, 1, 1).data].join(' ');
        }),
      );
  const same = ['128 128 128 255', '29 29 29 140', '37 37 37 255'];
  expect(await colors('none')).toEqual(['139 145 161 255', ...same, '40 90 160 102']);
  expect(await colors('monero')).toEqual(['161 153 139 255', ...same, '160 97 40 102']);
});

test('the gaps of a spread column open alike, also those of a column inside it', async () => {
  await show({ page: 'spread_column' });
  const measure = (key: string) =>
    screen('none')
      .getByTestId(key)
      .evaluate((box) => {
        const heights = [...box.querySelectorAll('[data-spread-gap]')].map(
          (gap) => gap.getBoundingClientRect().height,
        );
        const first = box.querySelector('p')?.getBoundingClientRect().top ?? 0;
        return { heights, above: first - box.getBoundingClientRect().top };
      });
  expect(await measure('shut')).toEqual({ heights: [12, 12], above: 0 });
  expect(await measure('half')).toEqual({ heights: [18, 14], above: 0 });
  expect(await measure('open')).toEqual({ heights: [24, 16], above: 12 });
  expect(await measure('nested')).toEqual({ heights: [25, 55], above: 0 });
});

test('a balanced column looks centred', async () => {
  await show({ page: 'spread_column', width: '360' });
  const lefts = await screen('none')
    .getByTestId('balanced')
    .evaluate((area) =>
      [...area.querySelectorAll('p')].map(
        (step) => step.getBoundingClientRect().left - area.getBoundingClientRect().left,
      ),
    );
  // Half of the 320 pixels, less half of the 100 that a step is wide in the middle.
  expect(lefts).toEqual([110, 110, 110]);
});

describe('controls', () => {
  const control = (name: string) => screen('none').getByRole('button', { name, exact: true });

  test('a press that leaves the button does nothing', async () => {
    await show({ page: 'buttons' });
    const button = control('Create wallet');
    const opacity = () => button.evaluate((element) => getComputedStyle(element).opacity);
    await button.hover();
    await page.mouse.down();
    await expect.poll(opacity).toBe('0.85');
    await page.mouse.move(5, 5);
    await expect.poll(opacity).toBe('1');
    await page.mouse.up();

    const box = await button.boundingBox();
    const touch = await page.context().newCDPSession(page);
    const at = { x: (box?.x ?? 0) + 50, y: (box?.y ?? 0) + 20 };
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [at] });
    await expect.poll(opacity).toBe('0.85');
    await touch.send('Input.dispatchTouchEvent', {
      type: 'touchMove',
      touchPoints: [{ x: at.x, y: at.y + 90 }],
    });
    await expect.poll(opacity).toBe('1');
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  });

  test('holding the delete key of the keypad clears the amount, a tap takes one digit', async () => {
    await show({ page: 'amount_keypad' });
    const amount = screen('none').locator('.display-large');
    await screen('none').getByTestId('keypad_7').first().click();
    expect(await amount.textContent()).toBe('12.57');
    const remove = control('Delete').first();
    await remove.click();
    expect(await amount.textContent()).toBe('12.5');
    await remove.click({ delay: 700 });
    expect(await amount.textContent()).toBe('0');
  });

  test.each([
    ['719', 48],
    ['720', 54],
  ])('on a screen %s high the keys of the keypad are %i high', async (height, keyHeight) => {
    await show({ page: 'amount_keypad', height });
    const key = screen('none').getByTestId('keypad_del').first();
    expect((await key.boundingBox())?.height).toBe(keyHeight);
  });
});
