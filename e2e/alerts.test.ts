import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { launchBrowser } from './driver/browser';
import { buildPage } from './driver/build_page';

let browser: Browser;
let page: Page;

beforeAll(async () => {
  const [open, launched] = await Promise.all([buildPage('src/design_system/gallery'), launchBrowser()]);
  browser = launched;
  page = await open(browser, { viewport: { width: 1200, height: 900 } });
});
afterAll(() => browser.close());

test.each(['1', '1.3'])(
  'the buttons of an alert stack, the last on top, as soon as one label is too wide: text scale %s',
  async (textScale) => {
    await page.goto(`http://localhost/?${new URLSearchParams({ page: 'alerts', width: '360', textScale })}`);
    await page.evaluate(() => document.fonts.ready);
    const layouts = await page
      .locator('[data-screen=none]')
      .getByRole('button', { name: 'Cancel' })
      .first()
      .evaluate((cancel) => {
        const save = cancel.nextElementSibling;
        const area = cancel.parentElement;
        if (!save || !area) {
          throw new Error('The alert has no second button');
        }
        const label = document.createRange();
        return Array.from({ length: 60 }, (_, count) => {
          save.textContent = 'i'.repeat(count + 1);
          label.selectNodeContents(save);
          const mayStand = label.getBoundingClientRect().width <= (area.clientWidth - 8) / 2 - 24;
          const [first, last] = [cancel.getBoundingClientRect(), save.getBoundingClientRect()];
          return { mayStand, stands: first.top === last.top, isLastOnTop: last.bottom + 8 === first.top };
        });
      });
    const expected = layouts.map(({ mayStand }) => ({ mayStand, stands: mayStand, isLastOnTop: !mayStand }));
    expect(layouts).toEqual(expected);
    expect(new Set(layouts.map(({ stands }) => stands)).size).toBe(2);
  },
);
