/*
 * Saves wallets to a backup file through the app's own screens and restores them after the app has
 * been started anew. The tests carry the file's bytes from one half to the other in a variable,
 * because startAnew stands for an empty phone. Along the way they cover wrong input, failed
 * writes, a damaged file and a restore that is stopped halfway. Calls to overflow check that
 * nothing sticks out on a narrow screen, and some are there for the waiting alone.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { startEthereumChain } from './chains/ethereum';
import { addMoneroContact } from './driver/add_monero_contact';
import { backToHome } from './driver/back_to_home';
import {
  backupPassword,
  chooseFileAt,
  openBackupFile,
  openNewBackupFile,
  readSavedFile,
} from './driver/backup_file';
import { openWallet } from './driver/open_wallet';
import { payThree } from './driver/pay_three';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const newPin = '246802';

test('a file brings the wallets of all chains to a new phone, with names and contacts, and one of them pays', async () => {
  const chain = await startEthereumChain();
  const app = await startApp({
    wallets: CoinType.values.map(({ name }) => name),
    settings: chain.settings,
    width: 360,
    reducesMotion: true,
  });
  // The wallets get their settings from this chain at the start, so the payments below stay on a
  // local one.
  const ethereum = chain.of();
  await app.enterPin(readyPin);
  await app.addressOf('Solana');
  // Kept to be compared after the restore.
  const address = await openWallet(app, ethereum.coin);
  // Five whole coins at 18 decimals; the three payments at the end take 3 of them, and the rest
  // leaves room for fees.
  await ethereum.fund(address, 5n * 10n ** 18n);
  await app.key('home_header_settings').tap();
  await app.key('settings_contacts').tap();
  await addMoneroContact(app, 'Grandmother');
  await app.text('Grandmother').waitFor();
  await backToHome(app);
  await openNewBackupFile(app, readyPin);
  expect(await app.overflow()).toEqual([]);
  await app.key('backup_save').tap();
  await app.shows('backup_saved', 'Backup Saved', 60_000);
  // With no saved file this becomes an empty buffer, and the restore below fails instead of this
  // line.
  const file = (await readSavedFile(app)) ?? Buffer.of();

  await app.startAnew();
  await openBackupFile(app, () => app.key('welcome_restore_backup').tap(), file);
  await app.text('8 wallets found').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('cloud_restore_confirm').tap();
  // The PIN is typed twice, once to choose it and once to repeat it.
  await app.enterPin(newPin);
  await app.enterPin(newPin);
  await app.shows('cloud_restore_done_title', '8 wallets restored', 60_000);
  expect(await app.overflow()).toEqual([]);
  await app.key('cloud_restore_open').tap();
  await app.key('biometric_opt_in_skip').tap();
  await app.addressOf('Zano');
  const leave = app.text('Stop and continue');
  await app.page.addLocatorHandler(leave, () => leave.tap()); // Zano searches its chain for what it had.
  // The same address shows that the same keys came back, not merely a wallet of the same name.
  expect(await openWallet(app, ethereum.coin)).toBe(address);
  await payThree(app, ethereum);
  // The payments are mined before the count, which must come to exactly 3 × 10^18.
  await ethereum.mine();
  expect(await ethereum.received()).toBe(3n * 10n ** 18n);

  await app.key('home_header_settings').tap();
  await app.key('settings_contacts').tap();
  // The contact was saved for Monero, so it is looked for under that chain's tab.
  await app.key('contacts_chain_tab_monero').tap();
  await app.text('Grandmother').waitFor();
});

test('a person who errs reads what is wrong, and a file that can’t be written leaves nothing behind', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  await openNewBackupFile(app, readyPin);
  await app.key('backup_password').fill('short');
  // Pressing Enter puts the focus back on the second field, so the second round shows that the
  // first field is given the focus again and not just once.
  for (const _ of [1, 2]) {
    await app.key('backup_password_confirm').press('Enter');
    await app.page.locator('[data-key=backup_password]:focus').waitFor(); // It is the one that is too short.
  }
  await app.key('backup_password').fill(backupPassword);
  await app.key('backup_password_confirm').fill('another one');
  await app.key('backup_save').tap();
  await app.text("Passwords don't match.").waitFor();
  await app.key('backup_password_confirm').fill(backupPassword);
  await app.page.evaluate(() => {
    // The original is kept so that the failure happens once: the replacement puts it back before
    // it rejects, and later saves work as usual.
    const { close } = FileSystemWritableFileStream.prototype;
    FileSystemWritableFileStream.prototype.close = () => {
      FileSystemWritableFileStream.prototype.close = close;
      return Promise.reject(new DOMException('full', 'QuotaExceededError'));
    };
  });
  await app.key('backup_save').tap();
  await app.shows('backup_create_error', "Couldn't save the file. Try again.");
  expect(await app.overflow()).toEqual([]);
  // The failed save must not leave even an empty or half-written file.
  expect(await readSavedFile(app)).toBeNull();

  // The browser opens its dialog only shortly after a tap.
  await app.page.evaluate(() => {
    // The picker is refused once in the same way, so the app has to offer a button whose fresh tap
    // may open it.
    const { showSaveFilePicker } = window;
    window.showSaveFilePicker = () => {
      window.showSaveFilePicker = showSaveFilePicker;
      return Promise.reject(new DOMException('too late', 'SecurityError'));
    };
  });
  await app.key('backup_save').tap();
  await app.key('backup_choose_place').tap();
  await app.shows('backup_saved', 'Backup Saved');
  await app.back(); // Only the button leads on.
  await app.key('backup_done').tap();
  const file = (await readSavedFile(app)) ?? Buffer.of();

  // This restore runs on the phone that made the backup, so its one wallet is found there already
  // and none is added.
  await openBackupFile(app, () => app.key('backup_manager_restore').tap(), file);
  await app.text('Already on this phone').waitFor();
  await app.key('cloud_restore_confirm').tap();
  await app.text('1 wallet was already on this phone.').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('cloud_restore_open').tap();
  await app.key('home_header_menu').waitFor();

  await app.startAnew();
  const open = () => app.key('welcome_restore_backup').tap();
  // Bytes that are no backup at all get another message than a backup whose content was changed.
  await chooseFileAt(app, open, Buffer.from('a photo'));
  await app.shows('backup_rejected', "That isn't a Rivevir Ovuvor backup.");
  await app.key('backup_rejected_ok').tap();
  await app.overflow(); // Waits until the page has come to rest.
  const damaged = Buffer.from(file);
  // The byte becomes 65, or 66 where it was 65 already, so it differs from the original in either
  // case while the length stays the same.
  damaged[damaged.length - 200] = damaged.at(-200) === 65 ? 66 : 65;
  await chooseFileAt(app, open, damaged);
  await app.shows('backup_rejected', 'This backup file is damaged.');
  await app.key('backup_rejected_ok').tap();
  // Called for its waiting; the result is not needed.
  await app.overflow();

  await chooseFileAt(app, open, file);
  await app.key('backup_open_password').fill('not the horse');
  await app.back(); // Ends the writing alone: the file would have to be chosen anew.
  // The file is still chosen after going back, so the wrong password is tried on it without
  // picking it again.
  await app.key('backup_open').tap();
  await app.text('Wrong password.').waitFor();
  await app.key('backup_open_password').fill(backupPassword);
  await app.key('backup_open').tap();
  await app.text('1 wallet found').waitFor();
});

test('a restore that was stopped goes on while the first wallet still recovers its history', async () => {
  const app = await startApp({
    network: 'none',
    wallets: ['zano', 'bitcoin'],
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(readyPin);
  await openNewBackupFile(app, readyPin);
  await app.key('backup_save').tap();
  await app.shows('backup_saved', 'Backup Saved', 30_000);
  const file = (await readSavedFile(app)) ?? Buffer.of();

  await app.startAnew();
  // The slowed restore of the first wallet leaves time to tap the stop button while it is still
  // under way.
  await app.configureEngine('zano', { delays: { ZANO_PlainWallet_restore: 2_000 } });
  await openBackupFile(app, () => app.key('welcome_restore_backup').tap(), file);
  await app.key('cloud_restore_confirm').tap();
  await app.enterPin(newPin);
  await app.enterPin(newPin);
  await app.key('cloud_restore_stop').tap();
  await app.shows('cloud_restore_done_title', 'Restore stopped', 30_000);
  // Stopping does not undo the wallet already begun: of the two, one is kept and the other stays
  // in the file.
  await app.text('1 wallet is on this phone. Open the file again to get the rest.').waitFor();
  await app.key('cloud_restore_open').tap();
  await app.key('biometric_opt_in_skip').tap();
  await app.key('home_header_settings').tap();
  await app.key('settings_backup_manager').tap();
  // The same file is opened again, this time from the settings, since the phone now has a wallet.
  await openBackupFile(app, () => app.key('backup_manager_restore').tap(), file);
  await app.key('cloud_restore_confirm').tap();
  // The first wallet is still busy with its history, so the app asks before it interrupts that.
  await app.key('stop_recovery_confirm').tap();
  // Only the missing wallet counts, 1 of the 2 in the file.
  await app.shows('cloud_restore_done_title', '1 wallet restored', 30_000);
});
