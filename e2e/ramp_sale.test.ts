/*
 * Sells ether and then USDT in one session, each from the choice of asset to the completed order,
 * and compares the sheet, the list of orders and the chain with the terms the practice server
 * holds. The rows of the wallet's history are checked last, when both sales are through.
 */
import { expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { agreeToSale, continueWith, finishOrders, pickAsset } from './driver/ramp';
import { startSelling } from './driver/start_selling';

const { usdtOnEthereum: usdt } = VerifiedAssets;

test('ether and dollars are sold: the coins leave from the sheet, and the orders are completed', async () => {
  const { app, chain, ramp } = await startSelling();
  // The last value is the amount in the smallest unit: 0.1 ETH with 18 decimals is 10^17, and
  // 120.5 USDT with 6 decimals is 120,500,000.
  for (const [amount, ticker, assetId, atomic] of [
    ['0.1', 'ETH', 'ethereum:native', 10n ** 17n],
    ['120.5', 'USDT', usdt.id, 120_500_000n],
  ] as const) {
    await pickAsset(app, assetId);
    await continueWith(app, amount);
    await agreeToSale(app);
    await app.webPage.tap('back');
    await app.shows('ramp_deposit_amount', `${amount} ${ticker}`);
    expect(await app.overflow()).toEqual([]);
    const payee = ramp.swaps.latestOrder?.terms.depositAddress ?? '';
    await app.shows('ramp_deposit_address', payee);
    await app.key('ramp_deposit_send').tap();
    await app.text('Deposit sent').waitFor();

    await finishOrders(app, ramp, () => chain.mine());
    await app.key('ramp_orders_open').tap();
    // In the second round the list may hold both orders, so the amount and ticker pick the right
    // one.
    const order = app.page.locator('[data-key^=ramp_order_]').filter({ hasText: `${amount} ${ticker}` });
    await order.getByText('Completed').waitFor();
    expect(await app.overflow()).toEqual([]);
    expect(await chain.received(payee)).toMatchObject([{ amount: atomic }]);
    await app.back();
    await app.overflow(); // Waits until the sheet is gone.
  }
  await app.back();
  for (const amount of ['-0.1 ETH', '-120.5 USDT']) {
    await app.page.locator('[data-key^=tx_row_]').getByText(amount).waitFor();
  }
});
