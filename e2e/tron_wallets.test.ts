import { expect, test } from 'vitest';
import { orderThree, takePayment } from './driver/payment_steps';
import { restoreFrom, revealPhrase } from './driver/phrases';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startTron } from './servers/start_tron';

const pin = '135790';
const usdt = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const payee = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';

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

  await orderThree(app, 'USDT', payee);
  await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
  await chain.mine(20);
  await app.text('Fully confirmed').waitFor({ timeout: 30_000 });
});

test('a token that the app does not know is added, and its refusal is read before anything is sent', async () => {
  const { chain, node, settings } = await startTron();
  const token = 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59';
  await chain.addToken(token, { name: 'Garden Coin', symbol: 'GARDEN', decimals: 18 });
  const app = await startApp({ wallets: ['tron'], settings, width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('TRON');
  chain.pay(address, 100_000_000n);
  chain.mint(token, address, 5n * 10n ** 18n);
  await chain.mine();
  await takePayment(app);

  await app.key('home_manage_assets').tap();
  await app.key('manage_assets_add').tap();
  await app.key('add_token_address').fill(token);
  await app.key('add_token_look_up').tap();
  await app.key('add_token_preview').filter({ hasText: 'Garden Coin' }).waitFor();
  await app.key('add_token_confirm').tap();
  await app.key('manage_assets_back').tap();
  await app.key('home_assets').filter({ hasText: '5 GARDEN' }).waitFor();
  await app.key('incoming_payment_done').tap(); // It was kept back as long as the token could be an advertisement.

  chain.refuse(token, 'This token is frozen');
  await chain.mine();
  await orderThree(app, 'GARDEN', usdt);
  await app.text('The network refused this transfer.').waitFor();
  expect(node.requests).not.toContain('/wallet/broadcasthex');
});

test('a payment without an answer is made once, though the user tries again and the host is killed', async () => {
  const { chain, node, settings } = await startTron();
  const app = await startApp({ wallets: ['tron'], settings, width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('TRON');
  chain.pay(address, 100_000_000n);
  chain.mint(usdt, address, 25_000_000n);
  await chain.mine();
  await takePayment(app);
  node.faults = { '/wallet/broadcasthex': { losesAnswer: true } };
  await orderThree(app, 'USDT', payee);
  await app.key('send_confirm').tap();
  await app.text("it's unclear whether this transfer went through").waitFor({ timeout: 20_000 });

  node.faults = {};
  await app.key('send_review').tap();
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
  await app.kill();
  await chain.mine();
  await app.start();
  await app.enterPin(readyPin);
  await app.key('home_assets').filter({ hasText: '22 USDT' }).waitFor();
  await app.key('home_view_all').tap();
  const payments = app.page
    .locator('[data-route="history"] [data-key^="tx_row_"]')
    .filter({ hasText: '-3 USDT' });
  await payments.waitFor();
  expect(await payments.count()).toBe(1);
});
