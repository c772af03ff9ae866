/*
 * Shows long signing requests in the gallery and checks that they are drawn in part at first, yet
 * can be read to the end. Both tests share one gallery, and their polls scroll again on each try
 * until the wanted end appears.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { OpenGallery } from './driver/open_gallery';

let gallery: OpenGallery;
beforeAll(async () => {
  gallery = await OpenGallery.start();
});
afterAll(() => gallery.close());

const sheets = () => gallery.page.locator('[data-screen="ethereum"]');

test('of thousands of fields a few are drawn at first, and people can read on to the last', async () => {
  await gallery.show({ width: '360', page: 'ethereum_sheets' });
  const fields = sheets().locator('[data-key="eth_sign_fields"]').last();
  const rows = fields.locator('dl > div');
  expect(await rows.count()).toBe(40);
  // One scroll isn't enough, as reaching the last drawn row brings more rows. The goal is index
  // 4999, which is the 5000th order.
  await expect
    .poll(async () => {
      await rows.last().scrollIntoViewIfNeeded();
      return rows.last().innerText();
    })
    .toMatch(/^orders\[4999\]\.amount\s+4999$/);
});

test('of a long message too', async () => {
  await gallery.show({ width: '360', page: 'ethereum_sheets' });
  const message = sheets().locator('[data-key="eth_sign_message"]').first();
  await message.scrollIntoViewIfNeeded();
  expect((await message.innerText()).length).toBeLessThan(10_000);
  await expect
    .poll(() =>
      message.evaluate((box) => {
        box.scrollTop = box.scrollHeight;
        return box.textContent?.slice(-8);
      }),
    )
    .toBe('The end.');
});
