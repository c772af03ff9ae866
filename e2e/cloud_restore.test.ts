import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { switchCloudBackupOn } from './driver/cloud_backup';
import { lock, setUpDuress } from './driver/duress';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const newPin = '246802';

let cloud: string;
beforeEach(async () => {
  cloud = await mkdtemp(join(tmpdir(), 'wallet-cloud-'));
});
afterEach(() => rm(cloud, { recursive: true, force: true }));

test('a new phone brings everything back from the cloud, is stopped, killed and locked on the way, and goes on', async () => {
  const app = await startApp({
    cloud,
    network: 'none',
    wallets: CoinType.values.map(({ name }) => name),
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(readyPin);
  await setUpDuress(app);
  for (let step = 0; step < 2; step++) {
    await app.back();
    await app.overflow(); // Waits until the page has come to rest.
  }
  await switchCloudBackupOn(app);

  await app.startAnew();
  await app.key('welcome_restore_backup').tap();
  await app.host.command('cloud_store.disturb', [{ error: { code: 'offline' } }]);
  await app.key('backup_from_cloud').tap();
  await app.text("You're offline. Connect to the internet and try again.").waitFor();
  await app.host.command('cloud_store.disturb', []);
  await app.key('cloud_restore_retry').tap();
  await app.text('8 wallets found').waitFor();
  await app.key('cloud_restore_confirm').tap();
  await app.enterPin(newPin);
  for (const wrong of ['111111', '222222']) {
    await app.enterPin(wrong);
    await app.shows('pin_message', 'PINs do not match');
  }
  await app.enterPin(newPin);
  await app.shows('cloud_restore_progress', 'Restoring wallet 3 of 8', 30_000);
  await app.key('cloud_restore_stop').tap();
  await app.shows('cloud_restore_done_title', 'Restore stopped', 30_000);
  await app.text('3 wallets are on this phone.').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.back(); // There is nowhere to go back to.
  await app.key('cloud_restore_open').tap();
  await app.key('biometric_opt_in_skip').tap();
  await app.key('home_header_settings').tap();
  await app.key('settings_delete_wallet').tap();
  await app.key('delete_wallet_confirm_field').fill('delete');
  await app.key('delete_wallet_confirm').tap();
  await app.key('cloud_restore_resume_banner').waitFor();
  await app.kill();

  const goOn = async () => {
    await app.enterPin(newPin);
    await app.key('home_header_menu').waitFor({ timeout: 30_000 });
    await app.overflow(); // Waits until the page has come to rest.
    await app.key('floating_tab_1').tap();
    await app.key('cloud_restore_resume_banner').tap();
    await app.key('cloud_restore_resume_note').waitFor();
  };
  await app.start();
  await goOn();
  await app.text('2 wallets were already restored last time.').waitFor();
  await app.key('cloud_restore_confirm').tap();
  await app.shows('cloud_restore_progress', 'Restoring wallet 4 of 8', 30_000);
  await lock(app);
  await goOn();
  await app.key('cloud_restore_confirm').tap();
  await app.shows('cloud_restore_done_title', '8 wallets restored', 60_000);
  await app.key('cloud_restore_backup_on').waitFor();
  await app.shows('cloud_restore_decoys', 'Your backup includes 8 decoy wallets');
  expect(await app.overflow()).toEqual([]);
  await app.key('cloud_restore_open').tap();
  await app.key('home_header_menu').waitFor();
  await app.overflow(); // Waits until the page has come to rest.
  await app.key('floating_tab_1').tap();
  await expect.poll(() => app.page.locator('[data-key^="chain_manage_"]').count()).toBe(8);
  expect(await app.key('cloud_restore_resume_banner').count()).toBe(0);
}, 300_000);

test('a newcomer accepts the offer to back up, and reads that the new wallet is safe', async () => {
  const app = await startApp({ cloud, network: 'none', width: 360, reducesMotion: true });
  await app.key('chain_row_bitcoin').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(newPin);
  await app.key('cloud_backup_offer_turn_on').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('cloud_backup_offer_turn_on').tap();
  await app.shows('cloud_backup_offer_result', 'Backed up to', 30_000);
  expect(await app.overflow()).toEqual([]);
  await app.key('cloud_backup_offer_continue').tap();
  await app.key('home_header_menu').waitFor();
});
