/*
 * Takes a wallet's settings through renaming, hidden small payments, a rescan and deletion. The
 * first test runs against a practice node, since it needs payments; the second has no network and
 * deletes three wallets one after another. The helpers rely on where the app stands:
 * `openSettings` starts from the home page, `deleteWallet` from the settings, and
 * `confirmDeletion` from the open question.
 */
import { mkdir, rmdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { startServer } from '../practice/servers/start_server';
import { PracticeNode } from '../practice/zano/practice_node';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

async function openSettings(app: App): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_wallet_name').waitFor();
}

test('a wallet is renamed, shows what it hid, and is rescanned', async () => {
  const node = await startServer(new PracticeNode());
  const app = await startApp({ wallets: ['zano'], settings: { ZANO_NODES: node.url }, width: 360 });
  node.follow(app.dataFolder);
  await app.putAwayPayments();
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano');
  await fundAddress(app.dataFolder, address, '0.000001', 'ZANO');
  await fundAddress(app.dataFolder, address, '5', 'ZANO');
  await app.text('+5 ZANO').waitFor({ timeout: 20_000 });
  // The small payment was made before the larger one, so its absence now means that it is hidden,
  // not that it is late.
  expect(await app.text('+0.000001 ZANO').count()).toBe(0);

  await openSettings(app);
  await app.key('settings_hide_dust').tap();
  await app.key('settings_wallet_name_edit').tap();
  // The spaces around the name must go: the pattern below allows none at either end.
  await app.key('settings_wallet_name_field').fill('  House by the sea ');
  expect(await app.overflow()).toEqual([]);
  await app.key('settings_wallet_name_save').tap();
  await app.shows('settings_wallet_name', /^House by the sea$/);
  const field = app.key('settings_wallet_name_field');
  await field.waitFor({ state: 'detached' });
  await app.key('settings_wallet_name_edit').tap();
  // Enter on an unchanged name has to close the field as well.
  await field.press('Enter');
  await field.waitFor({ state: 'detached' });
  await app.back();
  await app.showsName('House by the sea');
  // The wallet itself looks every 15 seconds.
  await app.text('+0.000001 ZANO').waitFor({ timeout: 5_000 });
  // Otherwise `openSettings` could take the page that is just leaving for the new one.
  await app.key('settings_wallet_name').waitFor({ state: 'detached' });

  await openSettings(app);
  expect(await app.overflow()).toEqual([]);
  await app.key('settings_rescan').tap();
  await app.key('settings_rescan_confirm').tap();
  await app.text('Rescanning the chain').waitFor();
  await app.showsName('House by the sea');
});

/** Rows that not every chain has. */
async function ownRows(app: App): Promise<string[]> {
  // The result keeps this order, whatever the order on the page, and the expectations below are
  // written in it. Counting doesn't wait, so the settings must be open already.
  const rows = ['aliases', 'shared_notes', 'token_spam_filter', 'hide_dust'];
  const counts = await Promise.all(rows.map((row) => app.key(`settings_${row}`).count()));
  return rows.filter((_, index) => counts[index] === 1);
}

async function deleteWallet(app: App): Promise<void> {
  await app.key('settings_delete_wallet').tap();
  await confirmDeletion(app);
}

async function confirmDeletion(app: App): Promise<void> {
  await app.key('delete_wallet_confirm_field').fill('delete');
  await app.key('delete_wallet_confirm').tap();
  await app.key('deleting_wallet_overlay').waitFor({ state: 'detached' });
}

test('wallets are deleted, and who has none left begins anew', async () => {
  const app = await startApp({ network: 'none', wallets: ['bitcoin', 'ethereum', 'zano'], width: 360 });
  await app.enterPin(readyPin);
  // For the list of wallets, where a deletion leads while others are left. Opening one of them
  // asks for the PIN again.
  const openNext = async (coin: string) => {
    await app.key(`chain_row_${coin}`).tap();
    await app.page.locator(`[data-key^="wallet_row_${coin}_"]`).tap();
    await app.enterPin(readyPin);
  };

  await openSettings(app);
  // The Zano wallet is the one open at first. Ethereum's and Bitcoin's follow.
  expect(await ownRows(app)).toEqual(['aliases', 'shared_notes', 'hide_dust']);
  await deleteWallet(app);
  await openNext('ethereum');
  await openSettings(app);
  expect(await ownRows(app)).toEqual(['token_spam_filter', 'hide_dust']);

  // The phone stores nothing. The user has left the settings before that shows.
  const obstacle = join(app.dataFolder, 'preferences.entries.tmp');
  // A directory with this name keeps a file from being written there, so storing the preferences
  // fails until it is removed.
  await mkdir(obstacle);
  await deleteWallet(app);
  await app.text("Couldn't delete that wallet. Please try again.").waitFor();
  await rmdir(obstacle);

  // Nothing of the wallet was lost.
  await app.page.locator('[data-key^="wallet_row_ethereum_"]').tap();
  await app.enterPin(readyPin);
  await app.key('home_header_menu').getByAltText('Ethereum', { exact: true }).waitFor();
  await app.key('floating_tab_1').tap();
  await app.key('wallet_row_active').waitFor();
  await app.key('chain_row_bitcoin').tap();
  // Opens another wallet, so that Ethereum's is next deleted from the list while it isn't the open
  // one.
  await app.page.locator('[data-key^="wallet_row_bitcoin_"]').tap();
  await app.addressOf('Bitcoin'); // While it opens no wallet is deleted.
  await app.key('floating_tab_1').tap();
  await app.key('chain_manage_ethereum').tap();
  await app.page.getByRole('button', { name: /^Delete / }).tap();
  await confirmDeletion(app);
  await app.text('No Ethereum wallets yet').waitFor();
  await app.back();

  await app.key('floating_tab_0').tap();
  await openSettings(app);
  // Bitcoin has none of these rows.
  expect(await ownRows(app)).toEqual([]);
  await deleteWallet(app);
  await app.key('chain_row_bitcoin').tap();
  await app.key('wallets_create').tap();
  // With the last wallet the old PIN is gone too: creating a wallet asks for a new one, different
  // from `readyPin` here.
  await app.choosePin('246802');
  await app.key('home_header_settings').waitFor();
});
