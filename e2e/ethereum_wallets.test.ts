import { expect, test } from 'vitest';
import { orderThree, takePayment } from './driver/payment_steps';
import { restoreFrom, revealPhrase } from './driver/phrases';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startEthereum } from './servers/start_ethereum';

const pin = '135790';
const usdt = '0xdAC17F958D2ee523a2206206994597C13D831ec7';

test('a new wallet is paid Ether and tokens, and has them again after a crash and on an empty phone', async () => {
  const { chain, settings } = await startEthereum();
  const app = await startApp({ settings, width: 360 });
  const sees = (text: string) => app.key('home_assets').filter({ hasText: text }).waitFor();
  await app.key('chain_row_ethereum').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  const address = await app.addressOf('Ethereum');
  await chain.pay(address, 5n * 10n ** 17n);
  await chain.mint(usdt, address, 25_000_000n);
  await chain.mine();
  await takePayment(app);
  await sees('0.5 ETH');
  await sees('25 USDT');
  await app.key('backup_prompt_show_seed').tap();
  const phrase = await revealPhrase(app, pin);
  await app.kill();

  await app.start();
  await app.enterPin(pin);
  await sees('0.5 ETH');
  await app.key('home_view_all').tap();
  const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
  await rows.filter({ hasText: '+0.5 ETH' }).waitFor();
  await rows.filter({ hasText: '+25 USDT' }).waitFor();
  expect(await app.overflow()).toEqual([]);

  await app.startAnew();
  await app.key('chain_row_ethereum').tap();
  await restoreFrom(app, phrase);
  await app.choosePin(pin);
  await sees('25 USDT');
  expect(await app.addressOf('Ethereum')).toBe(address);
});

test('one wallet pays another in dollars and follows the payment until it is final', async () => {
  const { chain, settings } = await startEthereum();
  const app = await startApp({ wallets: ['ethereum', 'ethereum'], settings, width: 360 });
  const switchWallet = async () => {
    await app.key('floating_tab_1').tap();
    await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
  };
  await app.enterPin(readyPin);
  const payee = await app.addressOf('Ethereum');
  await switchWallet();
  await expect.poll(() => app.addressOf('Ethereum')).not.toBe(payee);
  const payer = await app.addressOf('Ethereum');
  await chain.pay(payer, 10n ** 17n);
  await chain.mint(usdt, payer, 25_000_000n);
  await chain.mine();
  await takePayment(app);

  await orderThree(app, 'USDT', payee);
  await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
  await chain.mine(12);
  await app.advanceClock(3_000);
  await app.text('Fully confirmed').waitFor({ timeout: 30_000 });
});

test('a token that the app does not know is added, and its refusal is read before anything is sent', async () => {
  const { chain, node, settings } = await startEthereum();
  const token = '0x1000000000000000000000000000000000000001';
  await chain.addToken(token, { name: 'Garden Coin', symbol: 'GARDEN', decimals: 18 });
  await chain.mine();
  const app = await startApp({ wallets: ['ethereum'], settings, width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Ethereum');
  await chain.pay(address, 10n ** 17n);
  await chain.mint(token, address, 5n * 10n ** 18n);
  await chain.mine();
  await takePayment(app);

  await app.key('home_manage_assets').tap();
  await app.key('manage_assets_add').tap();
  await app.key('add_token_address').fill(token);
  await app.key('add_token_look_up').tap();
  await app.key('add_token_preview').filter({ hasText: 'Garden Coin' }).waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('add_token_confirm').tap();
  await app.key('manage_assets_back').tap();
  await app.key('home_assets').filter({ hasText: '5 GARDEN' }).waitFor();
  await app.key('incoming_payment_done').tap(); // It was kept back as long as the token could be an advertisement.

  await chain.refuse(token, 'This token is frozen');
  await chain.mine();
  await orderThree(app, 'GARDEN', usdt);
  await app.text('The network refused this transfer.').waitFor();
  expect(node.requests).not.toContain('eth_sendRawTransaction');
});

test('when the answer to a payment is lost and the host is killed, the payment shows and was made once', async () => {
  const { chain, node, settings } = await startEthereum();
  const app = await startApp({ wallets: ['ethereum'], settings, width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Ethereum');
  await chain.pay(address, 10n ** 17n);
  await chain.mint(usdt, address, 25_000_000n);
  await chain.mine();
  await takePayment(app);
  node.faults = { eth_sendRawTransaction: { losesAnswer: true } };
  await orderThree(app, 'USDT', '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed');
  await app.key('send_confirm').tap();
  await app.text("it's unclear whether this transfer went through").waitFor();
  await app.kill();

  node.faults = {};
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
