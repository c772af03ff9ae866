/*
 * Buys bitcoin through the practice MoonPay page and follows it from the terms to the completed
 * order, the balance and the chain; a second test measures the layout of the swap and buy screens
 * on a low phone. `startBuying` serves both: it starts the chain, the ramp and the app in that
 * order, as each needs what the one before it returned.
 */
import { expect, test } from 'vitest';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startRamp } from '../practice/ramp/start_ramp';
import { startServer } from '../practice/servers/start_server';
import { enterAmount } from './driver/enter_amount';
import { continueWith, finishOrders, openRamp } from './driver/ramp';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

async function startBuying() {
  const { chain, url } = await startServer(new ElectrumServer(new LocalChain()));
  // The ramp gets the very chain that the app reads through its Electrum server, so coins paid out
  // by one are seen by the other.
  const ramp = await startRamp({ bitcoin: chain });
  const app = await startApp({
    wallets: ['bitcoin'],
    settings: { ...ramp.settings, BTC_NODES: url },
    browserFlags: ramp.site.browserFlags,
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  return { app, chain, ramp };
}

test('bitcoins that are bought on the page arrive in the wallet', async () => {
  const { app, chain, ramp } = await startBuying();
  const address = await app.addressOf('Bitcoin');
  await openRamp(app, 'Buy');
  expect(await app.overflow()).toEqual([]);
  await continueWith(app, '100');

  await app.webPage.says('terms').toContain(address);
  const { ipAttestation } = ramp.swaps.ramp.latestPage?.request ?? {};
  // With an observer the attested address is the IPv6 loopback, as all runs on one machine;
  // without one there must be no attestation.
  expect(ipAttestation?.ip).toBe(ramp.observer ? '::1' : undefined);
  await app.webPage.tap('terms');
  // The page has all keys soon after the tap.
  const leave = async () => {
    // F6 moves the focus between the page and the app around it, and the label of the focused
    // element tells where it landed.
    await app.page.keyboard.press('F6');
    return app.page.evaluate(() => document.activeElement?.ariaLabel);
  };
  // Each try of the poll presses the key again, until the page is ready to let the focus out.
  await expect.poll(leave).toBe('Close');
  expect(await leave()).toBe('Web page'); // The same key leads back.
  await app.webPage.tap('agree');
  // Keys go on where the page was, which its window covers now.
  const isAround = (button: Element) => {
    // The body contains every button and has the focus when nothing else does, so it must not
    // count as being around one.
    const { activeElement: focused, body } = document;
    return focused !== body && focused?.contains(button);
  };
  await expect.poll(() => app.key('moonpay_popup_close').evaluate(isAround)).toBe(true);
  await app.webPage.tap('allow');
  await app.webPage.says('outcome').toBe('You have paid. The coins are on their way.');
  await app.webPage.tap('back');
  await app.shows('snack_bar', 'MoonPay is processing your purchase');

  await finishOrders(app, ramp, () => chain.mine());
  await app.key('ramp_orders_open').tap();
  // The home below may name the same amount by now.
  const order = app.page.locator('[data-key^=ramp_order_]', { hasText: 'Completed' });
  await order.getByText('0.001 BTC').waitFor();
  await order.getByText('$100').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.back();
  await app.back();
  await app.shows('home_assets', '0.001 BTC');
  await app.page.locator('[data-key^=tx_row_]').getByText('+0.001 BTC').waitFor();
  // 0.001 BTC is 100,000 satoshis, and the list of one allows no second payment.
  expect(await chain.received(address)).toMatchObject([{ amount: 100_000n }]);
  // Its address holds what the person told MoonPay.
  expect(app.log.filter((line) => line.includes(address) || line.includes('transactionStatus'))).toEqual([]);
});

test('on a low phone the keypad covers no field of a swap, and neither a digit nor another mode moves what is above it', async () => {
  const { app } = await startBuying();
  await app.page.setViewportSize({ width: 360, height: 740 });
  // Evaluating a locator needs exactly one match, so hidden elements with the same key are left
  // out.
  const edgeOf = async (key: string, edge: 'top' | 'bottom') =>
    app
      .key(key)
      .and(app.page.locator(':visible'))
      .evaluate((element, side) => element.getBoundingClientRect()[side], edge);
  await app.key('home_swap').tap();
  // Positions grow downwards: the field has to end above the top of the key.
  expect(await edgeOf('swap_destination_field', 'bottom')).toBeLessThan(await edgeOf('keypad_1', 'top'));
  const tabsTop = await edgeOf('swap_mode_tabs', 'top');
  await app.key('swap_mode_tabs').getByText('Buy').tap();
  // A precision of 0 lets the tabs move by less than half a pixel.
  expect(await edgeOf('swap_mode_tabs', 'top')).toBeCloseTo(tabsTop, 0);
  const before = await edgeOf('ramp_moonpay_terms', 'top');
  // 5 lies below the minimum of $20, so a hint appears, and even that may not push the terms away.
  await enterAmount(app, '5');
  await app.shows('ramp_range_hint', "MoonPay's minimum is $20");
  expect(await edgeOf('ramp_moonpay_terms', 'top')).toBe(before);
});
