/*
 * Takes a phone through the loss of everything and its return from a cloud folder, with the
 * restore cut off by a stop, a crash and a lock, and separately takes a newcomer through the offer
 * to back up. In the long test each step builds on how many wallets the one before left on the
 * phone: two after the stop, one after a deletion, four at the end. Each test gets a cloud folder
 * of its own, because phones with the same folder share an account.
 */
import { beforeEach, expect, test } from 'vitest';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
import { newCloud, switchCloudBackupOn } from './driver/cloud_backup';
import { duressPin, lock, setUpDuress } from './driver/duress';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const newPin = '246802';

let cloud: string;
beforeEach(async () => {
  cloud = await newCloud();
});

/** Most wallets are made faster than a test can look. */
async function stopAt({ page }: App, progress: string): Promise<void> {
  // This returns as soon as the observer is in place, so it has to be called before the PIN that
  // starts the restore. The text must match exactly, and disconnecting first keeps later changes
  // from clicking again.
  await page.evaluate((progress) => {
    const observer = new MutationObserver(() => {
      const find = (key: string) => document.querySelector<HTMLElement>(`[data-key="${key}"]`);
      if (find('cloud_restore_progress')?.textContent === progress) {
        observer.disconnect();
        find('cloud_restore_stop')?.click();
      }
    });
    observer.observe(document.body, { subtree: true, childList: true, characterData: true });
  }, progress);
}

test('a new phone brings everything back from the cloud, is stopped, killed and locked on the way, and goes on', async () => {
  const app = await startApp({
    cloud,
    network: 'none',
    wallets: ['bitcoin', 'ethereum', 'zano', 'solana'],
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(readyPin);
  await setUpDuress(app);
  await backToHome(app);
  await switchCloudBackupOn(app);

  // Only the data folder is deleted; the backup has to survive in the cloud folder.
  await app.startAnew();
  await app.key('welcome_restore_backup').tap();
  await app.host.command('cloud_store.disturb', [{ error: { code: 'offline' } }]);
  await app.key('backup_from_cloud').tap();
  await app.text("Your cloud folder can't be reached right now. Try again in a moment.").waitFor();
  await app.host.command('cloud_store.disturb', []);
  await app.key('cloud_restore_retry').tap();
  await app.text('4 wallets found').waitFor();
  await app.key('cloud_restore_confirm').tap();
  await app.enterPin(newPin);
  // The PIN chosen first stays the one to repeat: two wrong repeats don't replace it, and `newPin`
  // still matches afterwards.
  for (const wrong of ['111111', '222222']) {
    await app.enterPin(wrong);
    await app.shows('pin_message', 'PINs do not match');
  }
  await stopAt(app, 'Restoring wallet 2 of 4');
  await app.enterPin(newPin);
  await app.shows('cloud_restore_done_title', 'Restore stopped', 30_000);
  // The stop came during wallet 2, which was still finished: hence two and not one.
  await app.text('2 wallets are on this phone.').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.back(); // There is nowhere to go back to.
  await app.key('cloud_restore_open').tap();
  await app.key('biometric_opt_in_skip').tap();
  await app.key('home_header_settings').tap();
  await app.key('settings_delete_wallet').tap();
  await app.key('delete_wallet_confirm_field').fill('delete');
  await app.key('delete_wallet_confirm').tap();
  await app.key('cloud_restore_resume_banner').waitFor();
  // The deletion has to be over before the crash, or the count of one wallet below would not be
  // certain.
  await app.key('deleting_wallet_overlay').waitFor({ state: 'detached' });
  await app.kill();

  const goOn = async () => {
    await app.enterPin(newPin);
    await app.key('home_header_menu').waitFor({ timeout: 30_000 });
    await app.overflow(); // Waits until the page has come to rest.
    await app.key('floating_tab_1').tap();
    await app.key('cloud_restore_resume_banner').tap();
    await app.key('cloud_restore_resume_note').waitFor();
  };
  const restoreSlowly = async () => {
    // Four seconds give the test time to cut in at wallet 2. An engine keeps its settings only
    // until its host ends, so this is repeated after each start.
    await app.configureEngine('zano', { delays: { ZANO_PlainWallet_restore: 4_000 } });
    await app.key('cloud_restore_confirm').tap();
    await app.shows('cloud_restore_progress', 'Restoring wallet 2 of 4');
  };
  await app.start();
  await goOn();
  await app.text('1 wallet was already restored last time.').waitFor();
  await restoreSlowly();
  await app.kill();

  await app.start();
  await goOn();
  // Again wallet 2 of 4: the one that the crash cut off wasn't counted as restored.
  await restoreSlowly();
  await lock(app);
  await goOn();
  await app.key('cloud_restore_confirm').tap();
  await app.shows('cloud_restore_done_title', '4 wallets restored', 60_000);
  await app.key('cloud_restore_backup_on').waitFor();
  await app.shows('cloud_restore_decoys', 'Your backup includes 4 decoy wallets');
  expect(await app.overflow()).toEqual([]);
  await app.key('cloud_restore_set_duress_pin').tap();
  await app.key('duress_intro_cta').tap();
  // First the PIN in force, then the duress PIN and its repetition.
  for (const pin of [newPin, duressPin, duressPin]) {
    await app.enterPin(pin);
  }
  await app.key('duress_done_cta').tap();
  await app.addressOf('Ethereum');
  await app.key('floating_tab_1').tap();
  await app.key('chain_row_zano').tap();
  expect(await app.key('cloud_restore_resume_banner').count()).toBe(0);
  await app.overflow(); // Waits until the page has come to rest.
  // `count` doesn't wait, hence the pause above. One row means that the tries cut off left no
  // second Zano wallet.
  expect(await app.page.locator('[data-key^="wallet_row_zano_"]').count()).toBe(1);
  expect(await app.page.locator('[data-key^="chain_manage_"]').count()).toBe(4);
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
