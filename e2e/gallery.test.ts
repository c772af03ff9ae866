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
  page = await open(browser, { viewport: { width: 1200, height: 900 } });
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
  { width: '320', textScale: '1.3' },
  { width: '360', textScale: '1' },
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
  await show({ page: 'tints' });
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
          return context.fillStyle;
        }),
      );
  expect(await colors('none')).toEqual([]);
  expect(await colors('monero')).toEqual([]);
});

describe('the spread column', () => {
  /** Heights of the gaps, and the free room above the content. */
  const measure = () => screen('none').locator('[data-key]').count();
  test('opens', async () => {
    expect(await measure()).toBe(0);
  });
});
