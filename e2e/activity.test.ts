import { expect, test } from 'vitest';
import { payAddress } from '../host/engines/zano/pay_address';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { zanoLedgerOf } from './driver/zano_ledger';

const rows = (app: App) => app.page.locator('[data-route="history"] [data-key^="tx_row_"]');

/** Anywhere on the page: a list at its top has nothing else to do with the mouse. */
async function pullDownByMouse({ page: { mouse } }: App): Promise<void> {
  await mouse.move(180, 500);
  await mouse.down();
  await mouse.move(180, 700, { steps: 10 });
  await mouse.up();
}

test('a payment appears by itself and confirms, and a word of its note finds it, also after a crash', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  const ledger = zanoLedgerOf(app);
  await ledger.holdBlocks();
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano');
  // Once the wallet has caught up, what it finds is new.
  await app.showsName('Zano Wallet');
  await app.key('home_view_all').tap();
  // The home screen says so too, and goes a moment later.
  await app.page.getByRole('heading', { name: 'No activity yet' }).waitFor();
  await payAddress(app.dataFolder, { address, amount: '12', ticker: 'ZANO', comment: '' });
  await payAddress(app.dataFolder, {
    address,
    amount: '2.5',
    ticker: 'tdUSD',
    comment: 'Thanks for the lunch',
  });
  // The wallet looks every 15 seconds, or when its screen is pulled.
  await app.advanceClock(15_000);
  await app.key('incoming_payment_done').tap({ timeout: 20_000 });
  await ledger.mine(3);
  await app.advanceClock(15_000);
  const payment = rows(app).filter({ hasText: '+2.5 tdUSD' });
  await payment.filter({ hasText: '3/10 confirmations' }).waitFor({ timeout: 20_000 });
  await ledger.mine(7);
  await pullDownByMouse(app);
  await payment.filter({ hasText: 'Just now' }).waitFor();
  expect(await app.overflow()).toEqual([]);

  await payment.tap();
  await app.text('Thanks for the lunch').waitFor();
  await app.key('tx_note_add').tap();
  await app.key('tx_note_field').fill(' With Ann, by the river ');
  await app.key('tx_note_save').tap();
  await app.key('tx_note_edit').tap();
  await app.page.keyboard.type(' again');
  await app.key('tx_note_save').tap();
  await app.key('tx_note').filter({ hasText: 'With Ann, by the river again' }).waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.kill();

  await app.start();
  await app.enterPin(readyPin);
  await app.key('home_view_all').tap();
  await expect.poll(() => rows(app).count()).toBe(2);
  await app.key('history_search').fill('RIVER ');
  await expect.poll(() => rows(app).allInnerTexts()).toEqual([expect.stringContaining('With Ann')]);
});
