/*
 * Runs sales in which the order, the page's way back or the order's fate is false, and checks that
 * the app tells why and keeps the coins. A second test lets the server refuse an order in seven
 * ways and looks for the words of each. Both work by setting a lie or a fault on the practice
 * servers before the app acts.
 */
import { expect, test } from 'vitest';
import { rampChanges } from '../practice/ramp/ramp_changes';
import { unheldAddress } from '../practice/swaps/unheld_address';
import { enterAmount } from './driver/enter_amount';
import { agreeToSale, continueWith } from './driver/ramp';
import { startSelling } from './driver/start_selling';

const mismatch = "didn't match this sale, so nothing was sent";
const ended = "This sale isn't waiting for a deposit anymore.";
const twoEther = 2n * 10n ** 18n;

test('no coin leaves for a sale that is not the one on the screen', async () => {
  const { app, chain, own, ramp } = await startSelling();
  const { site, swaps } = ramp;
  const sell = async () => {
    await continueWith(app, '0.1');
    await agreeToSale(app);
    await swaps.advance();
    await app.webPage.tap('back');
  };
  const hears = async (text: string) => {
    await app.text(text).waitFor();
    // The same words are expected several times in a row, so the message must be gone before the
    // next sale, or it would pass for the new one.
    await app.advanceClock(15_000);
    await app.key('snack_bar').waitFor({ state: 'detached' });
  };
  swaps.changes = rampChanges.address;
  await sell();
  await hears(mismatch);
  // Each lie is taken back before the next, so that a refusal has one cause.
  swaps.changes = {};
  site.falseReturn = { depositWalletAddress: unheldAddress('ETH') };
  await sell();
  await hears(mismatch);
  site.falseReturn = {};
  swaps.fate = 'asksMore';
  await sell();
  await hears(mismatch);
  swaps.fate = 'expires';
  await sell();
  await hears(ended);

  // It ends while its sheet waits for the seller.
  swaps.fate = null;
  await sell();
  await app.shows('ramp_deposit_amount', '0.1 ETH');
  swaps.fate = 'expires';
  await swaps.advance();
  // The sheet was open and payable before the order ended; two minutes later the tap must bring
  // the message and no payment.
  await app.advanceClock(120_000);
  await app.key('ramp_deposit_send').tap();
  await hears(ended);
  // One look after all five sales is enough, as coins lost in one of them would be missing here.
  expect(await chain.balanceOf(own)).toBe(twoEther);
});

test('what MoonPay refuses is told in words', async () => {
  const { app, ramp } = await startSelling();
  const { swaps } = ramp;
  await enterAmount(app, '0.1');
  // The four answers with status 400 differ by their code; the others carry none and are told
  // apart by their status.
  for (const [status, code, text] of [
    [400, 'unsupported_asset', "MoonPay doesn't offer this asset right now."],
    [400, 'invalid_address', "MoonPay didn't accept this wallet's address."],
    [400, 'invalid_amount', "MoonPay didn't accept this amount."],
    [400, 'invalid_request', "MoonPay couldn't start this order. Try again."],
    [429, '', 'Too many attempts. Wait a minute and try again.'],
    [502, '', "MoonPay isn't responding. Try again in a moment."],
    [404, '', "Buying and selling with MoonPay isn't available yet."],
  ] as const) {
    swaps.faults = { 'ramp/url': { status, body: JSON.stringify({ error: 'No', code }) } };
    // The amount was typed once, so the form has to stay usable after each refusal.
    await app.key('ramp_continue').tap();
    await app.text(text).waitFor();
  }
});
