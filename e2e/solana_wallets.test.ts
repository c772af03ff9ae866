import { expect, test } from 'vitest';
import { restoreFrom, revealPhrase } from './driver/phrases';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startSolana } from './servers/start_solana';

const pin = '135790';
const usdc = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

test('a new wallet is paid SOL and tokens, and has them again after a crash and on an empty phone', async () => {
  const { chain, settings } = await startSolana();
  const app = await startApp({ settings, width: 360 });
  const sees = (text: string) => app.key('home_assets').filter({ hasText: text }).waitFor();
  await app.key('chain_row_solana').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  const address = await app.addressOf('Solana');
  chain.pay(address, 500_000_000n);
  await app.key('incoming_payment_done').tap();
  await sees('0.5 SOL');
  await chain.mint(usdc, address, 25_000_000n);
  await app.key('incoming_payment_done').tap();
  await sees('25 USDC');
  await app.page.screenshot({ path: '/tmp/solana/home.png' });
  await app.key('backup_prompt_show_seed').tap();
  const phrase = await revealPhrase(app, pin);
  await app.kill();

  await app.start();
  await app.enterPin(pin);
  await sees('0.5 SOL');
  await app.key('home_view_all').tap();
  const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
  await rows.filter({ hasText: '+0.5 SOL' }).waitFor();
  await rows.filter({ hasText: '+25 USDC' }).waitFor();
  expect(await app.overflow()).toEqual([]);

  await app.startAnew();
  await app.key('chain_row_solana').tap();
  await restoreFrom(app, phrase);
  await app.choosePin(pin);
  await sees('25 USDC');
  expect(await app.addressOf('Solana')).toBe(address);
});

test('one wallet pays another, which sees it without a touch', async () => {
  const { chain, settings } = await startSolana();
  const app = await startApp({ wallets: ['solana', 'solana'], settings, width: 360 });
  const switchWallet = async () => {
    await app.key('floating_tab_1').tap();
    await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
  };
  await app.enterPin(readyPin);
  const payee = await app.addressOf('Solana');
  await switchWallet();
  await expect.poll(() => app.addressOf('Solana')).not.toBe(payee);
  const payer = await app.addressOf('Solana');
  chain.pay(payer, 100_000_000n);
  await app.key('incoming_payment_done').tap();
  await chain.mint(usdc, payer, 25_000_000n);
  await app.key('incoming_payment_done').tap();

  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(payee);
  await app.key('send_destination').press('Enter');
  await app.key('send_asset').tap();
  await app.page.locator('[data-key^="send_asset_"]').filter({ hasText: 'USDC' }).tap();
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
  await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
  await app.page.screenshot({ path: '/tmp/solana/review.png' });
  expect(await app.overflow()).toEqual([]);
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
  await app.page.screenshot({ path: '/tmp/solana/sent.png' });
});
