/*
 * Interrupts one sale of 0.1 ETH at three points: locked while the page is open, killed on the
 * deposit sheet, and killed after the broadcast whose answer is lost. After each, `findAgain`
 * unlocks the app and reopens the sale, and the chain has the last word on how often the coins
 * left.
 */
import { expect, test } from 'vitest';
import { lock } from './driver/duress';
import { agreeToSale, continueWith, finishOrders, openRamp } from './driver/ramp';
import { readyPin } from './driver/ready_folder';
import { startSelling } from './driver/start_selling';

const sending = 'eth_sendRawTransaction';

test('wherever the app is locked or killed during a sale, the order is found again, and its coins leave once', async () => {
  const { app, chain, node, ramp } = await startSelling();
  const sendNow = async () => {
    await app.key('ramp_banner_send_now').tap();
    await app.shows('ramp_deposit_amount', '0.1 ETH');
  };
  const findAgain = async () => {
    await app.enterPin(readyPin);
    await openRamp(app, 'Sell');
  };
  await continueWith(app, '0.1');
  await agreeToSale(app);
  await lock(app); // Before the page has led back.
  await findAgain();
  await sendNow();
  await app.shows('ramp_deposit_note', 'Compare it');
  await app.kill();
  await app.start();
  await findAgain();
  await sendNow();
  // The answer to the broadcast is lost, so the app can't learn from it whether the coins left.
  node.faults = { [sending]: { losesAnswer: true } };
  const payee = ramp.swaps.latestOrder?.terms.depositAddress ?? '';
  await app.key('ramp_deposit_send').tap();
  // The kill has to wait for the request, else it could come before anything was sent.
  await expect.poll(() => node.requests).toContain(sending);
  await app.kill();
  node.faults = {};

  await app.start();
  await findAgain();
  await app.key('ramp_orders_open').tap();
  await app.text(/Deposit (unconfirmed|sent)/).waitFor();
  expect(await app.text('Send now').count()).toBe(0);
  await finishOrders(app, ramp, () => chain.mine());
  await app.text('Completed').waitFor();
  // The lists must match in length too, so a second payment would fail here.
  expect(await chain.received(payee)).toMatchObject([{ amount: 10n ** 17n }]);
});
