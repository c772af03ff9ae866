/*
 * Reads the QR codes on the receive screen as a scanner would and parses them back into payment
 * requests. The first test goes through the running app, from a bare address to an amount and a
 * copied link; the others open the gallery once and take each coin's screen from that one page,
 * 320 pixels wide. Parsing both code and link compares what they mean, not how they are spelled.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { parsePaymentRequest } from '#/core/payment_links/parse_payment_request';
import { PaymentRequest } from '#/core/payment_links/payment_request';
import { OpenGallery } from './driver/open_gallery';
import { readCode } from './driver/read_code';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

test('the code of a new wallet is its address, and then a request that the copied link says too', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano');
  await app.key('home_receive').tap();
  // An unreadable code becomes an empty text, so the poll can try again while the screen is still
  // being drawn.
  const read = async () => parsePaymentRequest((await readCode(app.page.locator('body'))) ?? '');
  // `toEqual` compares the whole request: an amount or asset already in the code of a new wallet
  // would fail.
  await expect.poll(read).toEqual(PaymentRequest.empty.copyWith({ address }));
  // Seen without a scroll, before anybody gives the address away.
  await app.shows('receive_address_note', 'Practice coins');
  await expect.poll(async () => (await app.key('receive_address_note').boundingBox())?.y).toBeLessThan(200);

  await app.key('receive_amount_add').tap();
  await app.page.keyboard.type('2.5');
  await app.key('receive_qr').tap();
  // Only the amount is typed; the asset must come into the request by itself.
  const request = { address, amount: '2.5', assetId: VerifiedAssets.tdUsd.id };
  await expect.poll(read).toMatchObject(request);
  await app.key('fullscreen_qr_close').tap();

  await app.key('receive_copy').tap();
  await app.text('Payment link copied').waitFor();
  const link = await app.page.evaluate(() => navigator.clipboard.readText());
  expect(parsePaymentRequest(link)).toMatchObject(request);
  expect(await app.overflow()).toEqual([]);
});

describe('the code of every chain can be read, on the smallest phone too', () => {
  let gallery: OpenGallery;
  let page: Page;
  // The page is shared, which works because each test looks only inside the screen of its own
  // coin.
  beforeAll(async () => {
    gallery = await OpenGallery.start();
    // As fine as the screen of a phone.
    page = await gallery.browser.newPage({ viewport: { width: 1200, height: 900 }, deviceScaleFactor: 3 });
    await page.goto(`${gallery.server.origin}/?page=receive_view&width=320`);
  });
  afterAll(() => gallery.close());

  test.each(CoinType.values)('$name', async (coin) => {
    const view = (key: string) => page.locator(`[data-screen=${coin.name}]`).getByTestId(key);
    const read = async () => parsePaymentRequest((await readCode(view('receive_qr'))) ?? '');
    const address = sampleAddresses[coin.name];
    expect(await read()).toMatchObject({ address });
    // For Tron the test ends with the address; no amount is entered.
    if (coin === CoinType.tron) {
      return;
    }
    await view('receive_amount_add').click();
    const amount = '12.5';
    await view('receive_amount_input').fill(amount);
    // A null problem means that the parser had nothing against the request.
    expect(await read()).toMatchObject({ address, amount, problem: null });
    if (coin === CoinType.zcash) {
      // "Grüße" takes 7 bytes in UTF-8, so 70 of them make 490, close to the 512 that a Zcash memo
      // can hold. Counted in characters it would be only 350.
      const memo = 'Grüße'.repeat(70);
      await view('receive_memo_input').fill(memo);
      expect(await read()).toMatchObject({ address, amount, memo });
    }
  });
});
