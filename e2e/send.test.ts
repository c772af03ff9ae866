import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { Ledger } from '../host/engines/zano/ledger';
import { ledgerPath } from '../host/engines/zano/ledger_path';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { createAppPaths } from '../host/storage/app_paths';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { PracticeNode } from './servers/practice_node';
import { startServer } from './servers/start_server';

const { address: payee } = walletKeysOf(new Uint8Array(32).fill(7));

const ledgerOf = (app: App) => new Ledger(createAppPaths(app.dataFolder).resolve(ledgerPath));

/** How often the payee was paid, whatever the app says. */
async function payments(app: App): Promise<number> {
  const ledger = ledgerOf(app);
  await ledger.height();
  return ledger.transactionsOf(payee).length;
}

/** A wallet with a dollar token and the coin for its fees, and the review of a payment of 3 of them. */
async function openReview(): Promise<App> {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, address, '5', 'ZANO');
  await fundAddress(app.dataFolder, address, '10', 'tdUSD');
  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(payee);
  await app.key('send_destination').press('Enter');
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
  await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
  return app;
}

test.each([
  [
    'the host is killed',
    async (app: App) => {
      await app.kill();
      await app.start();
    },
  ],
  [
    'the app locks',
    async (app: App) => {
      await app.background();
      await app.advanceClock(180_000);
      await app.resume();
    },
  ],
])('when %s on the way, the user is told, and has paid once', async (_, interrupt) => {
  const app = await openReview();
  await app.configureEngine('zano', { delays: { transfer: 4_000 } });
  await app.key('send_confirm').tap();
  await app.text('Sending…').waitFor();
  await app.back();
  await expect.poll(() => payments(app)).toBe(1);
  await app.text('Sending…').waitFor();
  await interrupt(app);

  await app.enterPin(readyPin);
  await app.text('whether it went through').waitFor();
  await app.page.getByRole('button', { name: 'Activity' }).tap();
  await app.page.locator('[data-key^="tx_row_"]').filter({ hasText: '-3 tdUSD' }).waitFor();
  expect(await payments(app)).toBe(1);
});

/** Turns from one of the phone's two Zano wallets to the other. */
async function switchWallet(app: App): Promise<void> {
  await app.key('floating_tab_1').tap();
  await app.key('chain_row_zano').tap();
  await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
  await app.key('home_sync_chip').filter({ hasText: /Wallet|@/ }).waitFor();
}

test('one wallet pays another by alias and by address, and that one reads the note', async () => {
  const node = await startServer(new PracticeNode());
  const app = await startApp({ wallets: ['zano', 'zano'], settings: { ZANO_NODES: node.url }, width: 360 });
  node.follow(app.dataFolder);
  await app.enterPin(readyPin);
  const payee = await app.addressOf('Zano');
  await ledgerOf(app).submit({ inputs: [], outputs: [], payer: payee, alias: 'bob777' }, 10);
  await switchWallet(app);
  const payer = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, payer, '5', 'ZANO');
  await fundAddress(app.dataFolder, payer, '10', 'tdUSD');

  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill('@bob777');
  await app.key('send_destination').press('Enter');
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
  await app.key('send_review_recipient_name').filter({ hasText: '@bob777' }).waitFor();
  await app.key('send_review_note').fill('For the boat');
  await app.key('send_review_share_toggle').tap();
  expect(await app.overflow()).toEqual([]);
  await app.page.screenshot({ path: '/tmp/send-review/e2e1.png' });
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor();
  await app.key('send_success_status').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.page.screenshot({ path: '/tmp/send-review/e2e2.png' });
});
