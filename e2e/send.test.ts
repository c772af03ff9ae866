import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { Ledger } from '../host/engines/zano/ledger';
import { ledgerPath } from '../host/engines/zano/ledger_path';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { createAppPaths } from '../host/storage/app_paths';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const { address: payee } = walletKeysOf(new Uint8Array(32).fill(7));

/** How often the payee was paid, whatever the app says. */
async function payments(app: App): Promise<number> {
  const ledger = new Ledger(createAppPaths(app.dataFolder).resolve(ledgerPath));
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
