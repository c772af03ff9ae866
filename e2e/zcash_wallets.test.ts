/*
 * Takes a Zcash wallet through its life in the running app: being paid, shielding, moving notes,
 * restoring from the phrase, and paying while the host is killed. Money comes in through
 * `fundAddress`, which works on the app's data folder, and `payments` reads the ledger there, so
 * results can be checked without trusting the screen. `seePayment` fits only the first payment to
 * a wallet, since the backup prompt comes with that one.
 */
import { expect, test } from 'vitest';
import accounts from '#/core/wallet/zcash/testing/zcash_accounts.json';
import { Ledger } from '../host/engines/zcash/ledger';
import { ledgerPath } from '../host/engines/zcash/ledger_path';
import { fundAddress } from '../host/engines/zcash/pay_address';
import { createAppPaths } from '../host/storage/app_paths';
import type { App } from './driver/app';
import { enterPayee } from './driver/enter_payee';
import { restoreFrom, revealPhrase } from './driver/phrases';
import { pullDown } from './driver/pull_down';
import { startApp } from './driver/start_app';

const pin = '135790';
/**
 * For steps that have to wait for blocks, which are set to come every 2,000 ms.
 */
const patienceMs = 20_000;
const payee = accounts[0]?.saplingAddress ?? '';

async function newWallet(): Promise<App> {
  const app = await startApp({ width: 360 });
  await app.key('chain_row_zcash').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  await app.key('home_header_menu').getByAltText('Zcash', { exact: true }).waitFor();
  await app.configureEngine('zcash', { blockTime: 2_000 });
  return app;
}

/** With the first money comes the request to keep the phrase, which this gives. */
async function seePayment(app: App): Promise<string> {
  await pullDown(app);
  await app.key('incoming_payment_done').tap();
  await app.key('backup_prompt_show_seed').tap();
  const phrase = await revealPhrase(app, pin);
  await app.back();
  return phrase;
}

test('a new wallet is paid, shields, moves old notes, and comes back from its phrase', async () => {
  const app = await newWallet();
  await app.key('home_receive').tap();
  const unified = await app.key('receive_address_full').innerText();
  await app.key('receive_address_kind').getByText('Transparent').first().tap();
  // Waits for the switch to show; the same element held the unified address until now, and reading
  // it too early would return that one again.
  await app.shows('receive_address_full', /^t1/);
  const transparent = await app.key('receive_address_full').innerText();
  await app.shows('receive_address_note', 'Practice coins');
  expect(await app.overflow()).toEqual([]);
  await app.back();

  await fundAddress(app.dataFolder, { address: transparent, amount: '0.5' });
  const phrase = await seePayment(app);
  await fundAddress(app.dataFolder, { address: unified, amount: '2', intoOrchard: true });
  // No backup prompt this time, so the notice only has to be closed.
  await app.key('incoming_payment_done').tap({ timeout: patienceMs });
  await app.shows('home_assets', '2.5 ZEC');
  // Both actions must fail visibly without nodes and stay usable. The message has to be gone
  // before the next round, or that round could take the old one for its own.
  for (const action of ['home_shield_now', 'home_migration_step']) {
    await app.configureEngine('zcash', { blockTime: 2_000, lostNodes: 'all' });
    await app.key(action).tap();
    await app.text('No connection.').waitFor();
    await app.configureEngine('zcash', { blockTime: 2_000 });
    await app.text('No connection.').waitFor({ state: 'detached' });
  }
  await app.key('home_shield_now').tap();
  await app.shows('shield_confirm_fee', '0.0001 ZEC');
  await app.key('shield_confirm_send').tap();
  await app.key('home_shield_card').waitFor({ state: 'detached', timeout: patienceMs });
  await app.key('home_migration_step').tap();
  await app.key('home_migration_card').waitFor({ state: 'detached', timeout: patienceMs });
  // 2.5 less 0.0001 for shielding and 0.0001 for the migration.
  await app.shows('home_assets', '2.4998 ZEC', patienceMs);

  await app.startAnew();
  await app.key('chain_row_zcash').tap();
  await restoreFrom(app, phrase);
  await app.choosePin(pin);
  // The address noted before the reset must come back from the phrase alone.
  expect(await app.addressOf('Zcash')).toBe(unified);
});

test('a payment waits for its files, and is made once when the host is killed on the way', async () => {
  const app = await newWallet();
  const address = await app.addressOf('Zcash');
  await fundAddress(app.dataFolder, { address, amount: '1' });
  await seePayment(app);
  await app.key('home_send').tap();
  await enterPayee(app, payee);
  for (const key of ['0', 'dot', '5']) {
    await app.key(`keypad_${key}`).tap();
  }
  await app.key('send_review').tap();
  await app.key('send_confirm').tap();
  await app.shows('send_prerequisite_body', '52 MB');
  // Set before the download starts, because the payment goes on by itself once the files are
  // there.
  await app.configureEngine('zcash', { blockTime: 2_000, delays: { broadcast: 30_000 } });
  await app.key('send_prerequisite_download').tap();
  // Asks the ledger and not the app, so that the kill comes when the payment is already recorded.
  await expect.poll(() => payments(app)).toBe(1);
  await app.kill();

  await app.start();
  await app.configureEngine('zcash', { blockTime: 2_000 });
  await app.enterPin(pin);
  // 1 less the 0.5 paid and a fee of 0.0001.
  await app.shows('home_assets', '0.4999 ZEC', patienceMs);
  await app.key('home_view_all').tap();
  const sent = app.page.locator('[data-route="history"] [data-key^="tx_row_"]').filter({ hasText: '-0.5' });
  // `count` doesn't wait, so the row must be there first.
  await sent.waitFor();
  expect([await sent.count(), await payments(app)]).toEqual([1, 1]);
});

/** How often the payee was paid, whatever the app says. */
async function payments(app: App): Promise<number> {
  // Opened anew on each call, so that polling sees what the host has written since.
  const ledger = new Ledger(createAppPaths(app.dataFolder).resolve(ledgerPath));
  // Awaited first because `transactionsOf` is read without waiting; the height itself isn't
  // needed.
  await ledger.height();
  return ledger.transactionsOf(payee).length;
}
