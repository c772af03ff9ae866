import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { restoreFrom, revealPhrase } from './driver/phrases';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startTron } from './servers/start_tron';

const pin = '135790';
const usdt = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

/** Looks for the payment that has just come. */
async function takePayment(app: App): Promise<void> {
  await app.overflow(); // Waits until the page has come to rest.
  await pullDown(app);
  await app.key('incoming_payment_done').tap();
}

test('a new wallet is paid TRX and dollars, and has them again after a crash and on an empty phone', async () => {
  const { chain, settings } = await startTron();
  const app = await startApp({ settings, width: 360 });
  const sees = (text: string) => app.key('home_assets').filter({ hasText: text }).waitFor();
  await app.key('chain_row_tron').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  const address = await app.addressOf('TRON');
  chain.pay(address, 50_000_000n);
  chain.mint(usdt, address, 25_000_000n);
  await chain.mine();
  await takePayment(app);
  await sees('50 TRX');
  await sees('25 USDT');
  await app.page.screenshot({ path: '/tmp/tron/home.png' });
  await app.key('backup_prompt_show_seed').tap();
  const phrase = await revealPhrase(app, pin);
  await app.kill();

  await app.start();
  await app.enterPin(pin);
  await sees('50 TRX');
  await app.key('home_view_all').tap();
  const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
  await rows.filter({ hasText: '+50 TRX' }).waitFor();
  await rows.filter({ hasText: '+25 USDT' }).waitFor();
  expect(await app.overflow()).toEqual([]);

  await app.startAnew();
  await app.key('chain_row_tron').tap();
  await restoreFrom(app, phrase);
  await app.choosePin(pin);
  await sees('25 USDT');
  expect(await app.addressOf('TRON')).toBe(address);
});

test('one wallet pays another in dollars and follows the payment until it is final', async () => {
  const { chain, settings } = await startTron();
  const app = await startApp({ wallets: ['tron', 'tron'], settings, width: 360 });
  const switchWallet = async () => {
    await app.key('floating_tab_1').tap();
    await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
  };
  await app.enterPin(readyPin);
  const payee = await app.addressOf('TRON');
  await switchWallet();
  await expect.poll(() => app.addressOf('TRON')).not.toBe(payee);
  const payer = await app.addressOf('TRON');
  chain.pay(payer, 100_000_000n);
  chain.mint(usdt, payer, 25_000_000n);
  await chain.mine();
  await takePayment(app);

  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(payee);
  await app.key('send_destination').press('Enter');
  await app.key('send_asset').tap();
  await app.page.locator('[data-key^="send_asset_"]').filter({ hasText: 'USDT' }).tap();
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
  await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
  await app.page.screenshot({ path: '/tmp/tron/review.png' });
  expect(await app.overflow()).toEqual([]);
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
  await app.page.screenshot({ path: '/tmp/tron/sent.png' });
  await chain.mine(20);
  await app.text('Fully confirmed').waitFor({ timeout: 30_000 });
  await app.page.screenshot({ path: '/tmp/tron/final.png' });
});
