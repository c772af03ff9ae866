/*
 * Scrolls a long list upwards in small steps inside the gallery's page and measures how far a
 * visible row strays from where it should be. It also checks that few rows are in the document at
 * the end.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { OpenGallery } from './driver/open_gallery';

let gallery: OpenGallery;
beforeAll(async () => {
  gallery = await OpenGallery.start();
});
afterAll(() => gallery.close());

test('a long list scrolls back over rows of unknown height without a jump, and has few of them in the page', async () => {
  await gallery.show({ page: 'lazy_list' });
  const { jumps, drawn } = await gallery.page.evaluate(async () => {
    const phone = document.querySelector('[data-screen="none"]');
    const scroller = phone?.querySelector('[data-entry]')?.parentElement?.parentElement?.parentElement;
    if (!phone || !scroller) {
      throw new Error('There is no list');
    }
    const settle = async () => {
      for (let frame = 0; frame < 3; frame += 1) {
        await new Promise(requestAnimationFrame);
      }
    };
    const inSight = () => {
      const { top } = scroller.getBoundingClientRect();
      return [...scroller.querySelectorAll('[data-entry]')].find(
        (entry) => entry.getBoundingClientRect().top >= top,
      );
    };
    // Leaps far down, past rows that were never drawn, so their heights are still unknown on the
    // way back.
    scroller.scrollTop = 50_000;
    await settle();
    const jumps: number[] = [];
    for (let step = 0; step < 60; step += 1) {
      const entry = inSight();
      const before = entry?.getBoundingClientRect().top ?? Number.NaN;
      scroller.scrollBy(0, -80);
      await settle();
      // Scrolling up by 80 should move the row down by 80: from 10 to 90 gives 0, to 95 gives 5.
      // Without a row the result is NaN, which fails the comparison below.
      jumps.push(Math.abs((entry?.getBoundingClientRect().top ?? Number.NaN) - before - 80));
    }
    return { jumps, drawn: scroller.querySelectorAll('[data-entry]').length };
  });
  expect(Math.max(...jumps)).toBeLessThan(1);
  expect(drawn).toBeLessThan(60);
  expect(gallery.errors).toEqual([]);
});
