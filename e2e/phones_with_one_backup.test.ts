/*
 * Plays phones that share one cloud folder and checks what passes between them through their
 * backups: contacts, a wallet's name, and nothing that would show behind the duress PIN. The
 * helpers tap through the screens from fixed starting points, so their order counts: `openBook`
 * needs the PIN screen, and `switchOn` an unlocked app. Clocks are moved by hand so that backups
 * fall due without waiting.
 */
import { readdir } from 'node:fs/promises';
import { beforeEach, expect, test } from 'vitest';
import { addMoneroContact } from './driver/add_monero_contact';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
import { newCloud, openCloudBackup } from './driver/cloud_backup';
import { duressPin, lock, setUpDuress } from './driver/duress';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

let cloud: string;
// A new folder for each test, so that no phone finds the backup of an earlier one.
beforeEach(async () => {
  cloud = await newCloud();
});

async function switchOn(app: App): Promise<void> {
  // Returns once the status shows. It may take a minute, as the first backup can be part of it.
  await openCloudBackup(app);
  await app.key('cloud_backup_toggle').tap();
  await app.key('cloud_backup_status').waitFor({ timeout: 60_000 });
}

async function openBook(app: App): Promise<void> {
  await app.enterPin(readyPin);
  await app.key('home_header_settings').tap();
  await app.key('settings_contacts').tap();
}

test('a second phone gets the address book of the first one, and both go on by themselves', async () => {
  const one = await startApp({ cloud, network: 'none', wallets: ['ethereum'] });
  await openBook(one);
  await addMoneroContact(one, 'Grandmother');
  await one.text('Grandmother').waitFor();
  // The app still stands in the contacts. A new start brings it back to the PIN, from where
  // `switchOn` finds its way.
  await one.kill();
  await one.start();
  await one.enterPin(readyPin);
  await switchOn(one);

  // It has another wallet than the first phone, so the contact can only have come through the
  // cloud.
  const two = await startApp({ cloud, network: 'none', wallets: ['bitcoin'] });
  await two.enterPin(readyPin);
  await switchOn(two);
  // Nobody waits for its end.
  await two.kill();
  await two.start();
  await openBook(two);
  await two.key('contacts_chain_tab_monero').tap();
  await two.text('Grandmother').tap();
  await two.key('contact_name_field').fill('Granny');
  await two.key('contact_save').tap();
  await two.text('Granny').waitFor();
  // It backs up by itself: a while after the last change, or when it is time to look.
  const before = (await readdir(cloud, { recursive: true })).length;
  // The files are counted before the clock moves, so any rise comes after the edit was saved.
  // Twenty minutes are enough for the backup to fall due.
  await two.advanceClock(20 * 60_000);
  await expect.poll(async () => (await readdir(cloud, { recursive: true })).length).toBeGreaterThan(before);

  // The first phone has to look into the cloud by itself. The restart then shows that it kept the
  // new name and doesn't merely display it.
  await one.advanceClock(20 * 60_000);
  await one.kill();
  await one.start();
  await openBook(one);
  await one.key('contacts_chain_tab_monero').tap();
  await one.text('Granny').waitFor();
});

test('a wallet that gets its name on another phone is called so behind the duress PIN, too', async () => {
  const start = () => startApp({ cloud, network: 'none', wallets: ['ethereum'], reducesMotion: true });
  const [one, two] = await Promise.all([start(), start()]);
  await two.enterPin(readyPin);
  // The decoys are set up before the name changes, so the new name has to reach them afterwards.
  await setUpDuress(two);
  await backToHome(two);
  await switchOn(two);
  await one.enterPin(readyPin);
  await one.key('home_header_settings').tap();
  await one.key('settings_wallet_name_edit').tap();
  await one.key('settings_wallet_name_field').fill('Savings');
  await one.key('settings_wallet_name_save').tap();
  await one.shows('settings_wallet_name', 'Savings');
  await one.back();
  // Waits until the settings are gone, since `switchOn` would otherwise look for its way while the
  // old page is still there.
  await one.key('settings_backup_manager').waitFor({ state: 'detached' });
  await switchOn(one);

  await two.key('cloud_backup_back_up_now').tap();
  await two.text('Savings').waitFor({ timeout: 30_000 });
  await lock(two);
  // The name has to show already before a PIN is entered.
  await two.text('Savings').waitFor();
  await two.enterPin(duressPin);
  await two.key('home_header_settings').tap();
  await two.shows('settings_wallet_name', 'Savings');
});

test('while a backup hangs, each PIN opens its wallets, and the decoys show nothing of it', async () => {
  const app = await startApp({ cloud, network: 'none', wallets: ['ethereum'] });
  await app.enterPin(readyPin);
  await setUpDuress(app);
  await app.kill();
  await app.start();
  await app.enterPin(readyPin);
  await switchOn(app);
  // Two minutes, long enough for the steps below to take place while the backup hangs.
  await app.host.command('cloud_store.disturb', [{ hangsMs: 120_000 }]);
  await app.key('cloud_backup_back_up_now').tap();
  await app.key('cloud_backup_busy').waitFor();
  await lock(app);
  await app.enterPin(duressPin);
  await app.key('home_header_settings').tap();
  await app.key('settings_backup_manager').tap();
  // `count` doesn't wait. Without this line it could find 0 just because the page isn't drawn yet.
  await app.key('backup_manager_create').waitFor();
  expect(await app.key('backup_manager_cloud').count()).toBe(0);
  await lock(app);
  await app.enterPin(readyPin);
  await app.key('home_header_settings').waitFor();
});
