/*
 * Measures in a browser how amounts are laid out on the gallery's figures page: the size an amount
 * takes in a given width, and when a figure and its value stand side by side. The tests share one
 * browser page but load it anew, so no width set by an earlier one remains. They wait for the
 * fonts first, as text in a fallback face has other widths.
 */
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

test.each([1, 1.3])('an amount shrinks until it fits, down to 12; text scale %d', async (textScale) => {
  await page.goto(`http://localhost/?page=figures&width=412&textScale=${textScale}`);
  await page.evaluate(() => document.fonts.ready);
  const amount = page
    .locator('[data-screen=none]')
    .getByText('-1,234,567.8912 ZANO', { exact: true })
    .first();
  // Two frames go by after the width is set, so that a size adapted after the layout is in place.
  // The range measures the text rather than its box; a share above 1 means that it sticks out.
  const fitInto = async (width: number) => {
    const { size, share } = await amount.evaluate(async (line, width) => {
      const area = line.closest('div');
      if (area) {
        area.style.width = `${width}px`;
      }
      await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
      const text = document.createRange();
      text.selectNodeContents(line);
      const size = Number.parseFloat(getComputedStyle(line).fontSize);
      return { size, share: text.getBoundingClientRect().width / width };
    }, width);
    // Undoes the text scale, so both runs expect the same sizes: 59.8 pixels at 1.3 are 46.
    // Rounding removes the noise of the division.
    return { size: Math.round((size / textScale) * 1000) / 1000, share };
  };
  expect((await fitInto(2000)).size).toBe(46);
  for (const width of [372, 300, 251]) {
    const { size, share } = await fitInto(width);
    expect(size % 1).toBeCloseTo(0);
    expect(share).toBeLessThanOrEqual(1);
    // One size larger would be too long.
    expect((share * (size + 1)) / size).toBeGreaterThan(1);
  }
  // Here the text can't fit, so only the lower limit is checked and not the share.
  expect((await fitInto(40)).size).toBe(12);
});

test('a figure and its value share a line only where a pixel is left over', async () => {
  await page.goto('http://localhost/?page=figures');
  await page.evaluate(() => document.fonts.ready);
  const isOneLine = (spare: number) =>
    page
      .locator('[data-screen=none]')
      .getByText('≈ $0.08')
      .evaluate((approx, spare) => {
        const [figures, figure] = [approx.parentElement, approx.previousElementSibling];
        if (!figures || !figure) {
          throw new Error('The figure is not there');
        }
        const needed = figure.getBoundingClientRect().width + 8 + approx.getBoundingClientRect().width;
        figures.style.width = `${needed + spare}px`;
        // Once wrapped, the value starts below the figure and no longer to the right of it.
        return approx.getBoundingClientRect().left > figure.getBoundingClientRect().right;
      }, spare);
  expect([await isOneLine(1.05), await isOneLine(0.9)]).toEqual([true, false]);
});
