/*
 * Takes Solana wallets through being created, restored, paid and paying, against a practice chain.
 * The tests change the chain or its node directly and then wait for the screen to follow. After a
 * kill the data is still there and the PIN opens it, while startAnew leaves nothing, so that the
 * phrase alone has to bring everything back.
 */
import { expect, test } from 'vitest';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import phraseAccounts from '#/core/bip39/testing/phrase_accounts.json';
import { startSolana } from '../practice/solana/start_solana';
import { cameraBefore } from './driver/code_video';
import { enterPayee } from './driver/enter_payee';
import { restoreFrom, revealPhrase } from './driver/phrases';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const pin = '135790';
const usdc = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

test('a new wallet is paid SOL and tokens, and has them again after a crash and on an empty phone', async () => {
  const { chain, settings } = await startSolana();
  const app = await startApp({ settings, width: 360, reducesMotion: true });
  const sees = (text: string) => app.key('home_assets').filter({ hasText: text }).waitFor();
  await app.key('chain_row_solana').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  const address = await app.addressOf('Solana');
  // A SOL has a billion lamports, so this is the 0.5 SOL awaited below. USDC has six decimals, so
  // the 25,000,000 units minted next are 25.
  chain.pay(address, 500_000_000n);
  await app.key('incoming_payment_done').tap();
  await sees('0.5 SOL');
  await chain.mint(usdc, address, 25_000_000n);
  await app.key('incoming_payment_done').tap();
  await sees('25 USDC');
  await app.key('backup_prompt_show_seed').tap();
  // Has to be read before startAnew, which leaves just this phrase to restore from.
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
  // The same phrase must lead to the same address, or later payments would go to a different
  // account.
  expect(await app.addressOf('Solana')).toBe(address);
});

test('a phrase that is restored while no node answers has its money, and an address, once one does', async () => {
  // The cast tells the compiler that the list has a first entry, so that its fields can be taken
  // without a check.
  const [{ phrase, solana }] = phraseAccounts as [(typeof phraseAccounts)[0]];
  const { chain, node, settings } = await startSolana();
  chain.pay(solana.trust.address, 500_000_000n);
  // Stopped before the app starts, so that restoring finds no node. The balance then has to read
  // as unknown, not as 0, since the chain does hold 0.5 SOL.
  await node.stop();
  const app = await startApp({ settings, width: 360, reducesMotion: true });
  await app.key('chain_row_solana').tap();
  await restoreFrom(app, phrase);
  await app.choosePin(pin);
  await app.shows('home_total_balance', '–');
  await app.kill();

  await app.start();
  await app.enterPin(pin);
  // Even the address waits for a node: the page shows an error until one answers.
  await app.key('home_receive').tap();
  await app.text('No connection. Check your internet and try again.').waitFor();
  expect(await app.overflow()).toEqual([]);
  await node.start();
  // Moves the app's clock on, so that it asks again without a touch.
  await app.advanceClock(30_000);
  await app.shows('receive_address_full', solana.trust.address);
  await app.back();
  await app.shows('home_assets', '0.5 SOL');
});

test('one wallet pays another, which sees it without a touch', async () => {
  const { chain, settings } = await startSolana();
  const app = await startApp({ wallets: ['solana', 'solana'], settings, width: 360, reducesMotion: true });
  // Taps the row that is not active. This works with exactly two wallets, since a locator that
  // matches several rows refuses to tap.
  const switchWallet = async () => {
    await app.key('floating_tab_1').tap();
    await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
  };
  await app.enterPin(readyPin);
  const payee = await app.addressOf('Solana');
  await switchWallet();
  // Right after the switch the old address may still be showing. Without this wait the payer could
  // turn out to be the payee itself.
  await expect.poll(() => app.addressOf('Solana')).not.toBe(payee);
  const payer = await app.addressOf('Solana');
  // Fees on Solana are paid in SOL, so USDC alone would not be enough to send.
  chain.pay(payer, 100_000_000n);
  await app.key('incoming_payment_done').tap();
  await chain.mint(usdc, payer, 25_000_000n);
  await app.key('incoming_payment_done').tap();

  await app.key('home_send').tap();
  await enterPayee(app, payee);
  await app.key('send_asset').tap();
  await app.page.locator('[data-key^="send_asset_"]').filter({ hasText: 'USDC' }).tap();
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
  await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
  await app.key('send_success_done').tap();
  await app.shows('home_assets', '22 USDC');
  // Nothing refreshes the payee's page here: the 3 USDC taken from the payer's 25 have to show up
  // unasked.
  await switchWallet();
  await app.shows('home_assets', '3 USDC');
});

test('a scanned payment request is paid once, though the host is killed on the way', async () => {
  const { chain, node, settings } = await startSolana();
  // Both are fresh, so a transaction that names the reference can only be this payment.
  const [shop, reference] = [unusedSolanaAddress(), unusedSolanaAddress()];
  const request = `solana:${shop}?amount=0.25&reference=${reference}&memo=Tea%20for%20two`;
  const camera = await cameraBefore(request);
  const app = await startApp({ wallets: ['solana'], settings, width: 360, camera });
  await app.enterPin(readyPin);
  chain.pay(await app.addressOf('Solana'), 1_000_000_000n);
  await app.key('incoming_payment_done').tap();

  await app.key('home_scan').tap();
  await app.key('send_review').tap();
  await app.text('Tea for two').waitFor();
  expect(await app.overflow()).toEqual([]);
  // The node takes the transaction and loses it. The host is killed only once it has sent, and the
  // node works again before the restart, so that the payment has to be finished from what the app
  // had kept.
  node.dropsTransactions = true;
  await app.key('send_confirm').tap();
  await expect.poll(() => node.requests).toContain('sendTransaction');
  await app.kill();
  node.dropsTransactions = false;

  await app.start();
  await app.enterPin(readyPin);
  // Reads chain.slot anew at each call, so that transactions of later slots are counted too.
  const found = () =>
    chain.transactionsAt(chain.slot).filter(({ addresses }) => addresses.some((one) => one === reference));
  await expect.poll(() => found().length, { timeout: 15_000 }).toBe(1);
  // 1 SOL less 0.25 and a small fee falls just short of 0.75, so the digits begin with 0.74.
  await app.shows('home_assets', '0.74');
  await app.key('home_view_all').tap();
  const payments = app.page
    .locator('[data-route="history"] [data-key^="tx_row_"]')
    .filter({ hasText: '-0.25 SOL' });
  await payments.waitFor();
  expect(await payments.count()).toBe(1);
  // A second copy could still land in a later block, so the count is taken again after 200 more.
  chain.mine(200);
  expect(found()).toHaveLength(1);
});
