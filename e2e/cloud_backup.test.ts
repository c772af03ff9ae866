/*
 * Drives whole apps, often two at a time on one cloud folder, and checks that wallets and decoys
 * pass between them through it. An app joins the folder by getting `cloud` at its start. What the
 * screens say is checked against the files in the folder and, for a restored wallet, against
 * payments on a local Ethereum chain. Backups and restores take a while, so their results are
 * polled or waited for.
 */
import { cp, readdir } from 'node:fs/promises';
import { beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import type { CloudFault } from '../host/cloud/cloud_faults';
import { startEthereumChain } from './chains/ethereum';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
import {
  chooseForWallet,
  newCloud,
  openCloudBackup,
  switchCloudBackupOn,
  walletsInBackup,
} from './driver/cloud_backup';
import { duressPin, lock, setUpDuress } from './driver/duress';
import { findJumps } from './driver/find_jumps';
import { openWallet } from './driver/open_wallet';
import { payThree } from './driver/pay_three';
import { phrasesInCloud } from './driver/read_cloud';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const newDuressPin = '975310';

let cloud: string;
// Each test gets a folder of its own, so no backup of an earlier test can turn up in the next one.
beforeEach(async () => {
  cloud = await newCloud();
});

/**
 * Hands over the whole list of faults that hold from now on; a call without any lifts the earlier
 * ones.
 */
const disturb = (app: App, ...faults: CloudFault[]) => app.host.command('cloud_store.disturb', faults);

/** What a thief would find: keys and backups, under the names that tell one from another. */
async function objectsInCloud(): Promise<string[]> {
  const entries = await readdir(cloud, { recursive: true, withFileTypes: true });
  // Text files don't count, so a folder that still holds one passes as empty. Names come without
  // their subfolder.
  return entries.filter((entry) => entry.isFile() && !entry.name.endsWith('.txt')).map(({ name }) => name);
}

test('a second phone shows the eight wallets of the first one, brings one back and pays from it', async () => {
  const ethereum = await startEthereumChain();
  // Only the second app gets the settings of the Ethereum chain, as it alone has to see money and
  // pay.
  const [first, second] = await Promise.all([
    startApp({ cloud, network: 'none', wallets: CoinType.values.map(({ name }) => name) }),
    startApp({ cloud, settings: ethereum.settings, wallets: ['zano'], width: 360, reducesMotion: true }),
  ]);
  await first.enterPin(readyPin);
  await switchCloudBackupOn(first);
  const names = CoinType.values.map(({ displayName }) => displayName);
  await expect
    .poll(() => walletsInBackup(first))
    .toEqual(names.map((name) => `${name} Wallet ${name} · On this phone`));
  for (let step = 0; step < 3; step++) {
    await first.back();
  }
  // Read before the first app stops, to be compared with the address of the restored wallet.
  const address = await openWallet(first, CoinType.ethereum);
  await first.stop();

  await second.enterPin(readyPin);
  await second.putAwayPayments();
  await switchCloudBackupOn(second);
  // The second phone's own Zano wallet is in the list as well; the filter leaves the eight rows
  // that came from the first phone.
  const elsewhere = async () => (await walletsInBackup(second)).filter((row) => row.includes('another'));
  await expect.poll(elsewhere).toEqual(names.map((name) => `${name} Wallet ${name} · From another phone`));
  expect(await second.overflow()).toEqual([]);
  await chooseForWallet(second, 'Ethereum Wallet', 'cloud_backup_restore_wallet_confirm');
  await second.text('Wallet restored to this phone.').waitFor({ timeout: 30_000 });
  expect(await walletsInBackup(second)).toContain('Ethereum Wallet Ethereum · On this phone');
  for (let step = 0; step < 3; step++) {
    await second.back();
  }

  expect(await openWallet(second, CoinType.ethereum)).toBe(address);
  const chain = ethereum.of();
  // 5 ETH in wei. The three payments below take 3 of them, and the rest leaves room for the fees.
  await chain.fund(address, 5n * 10n ** 18n);
  await second.shows('home_assets', '5 ETH', 30_000);
  await payThree(second, chain);
  await chain.mine();
  // Exactly 3 ETH, because fees are paid on top by the sender and never lower what the payee gets.
  expect(await chain.received()).toBe(3n * 10n ** 18n);
});

test('a wallet leaves the backup on both phones, is added back, and at last everything is deleted', async () => {
  const [app, other] = await Promise.all([
    startApp({ cloud, network: 'none', wallets: ['bitcoin', 'zano'], width: 360 }),
    startApp({ cloud, network: 'none', wallets: ['tron'], width: 360 }),
  ]);
  await Promise.all([app.enterPin(readyPin), other.enterPin(readyPin)]);
  // One after the other, so that the second app finds the backup of the first already in the
  // folder.
  await switchCloudBackupOn(app);
  await switchCloudBackupOn(other);
  const expectOtherToSee = async (...coins: string[]) => {
    await other.key('cloud_backup_check').tap();
    // Keeps the first word of each row, and sorts because rows may come in another order. Capitals
    // sort by their code, so callers must name the coins as in 'Bitcoin', 'TRON', 'Zano'.
    const seen = async () => (await walletsInBackup(other)).map((row) => row.split(' ')[0]).sort();
    await expect.poll(seen).toEqual(coins);
  };
  await expectOtherToSee('Bitcoin', 'TRON', 'Zano');
  // Taken while Bitcoin is still in the backup, to tell later which objects are from before its
  // removal.
  const withBitcoin = await objectsInCloud();
  expect(await phrasesInCloud(cloud)).toEqual(['bitcoin', 'tron', 'zano']);

  await chooseForWallet(app, 'Bitcoin Wallet', 'cloud_backup_remove_confirm');
  await app.enterPin(readyPin);
  await app.text('Wallet removed from the backup.').waitFor({ timeout: 30_000 });
  await expectOtherToSee('TRON', 'Zano');
  expect(await phrasesInCloud(cloud)).toEqual(['tron', 'zano']);
  const backups = (names: string[]) => names.filter((name) => name.startsWith('generation'));
  // Without this the next check would pass even if no name began with `generation`.
  expect(backups(withBitcoin)).not.toEqual([]);
  // Not one earlier generation may be left: each of them was written while Bitcoin was in the
  // backup, so hiding the row alone wouldn't do.
  expect(backups(await objectsInCloud()).filter((name) => withBitcoin.includes(name))).toEqual([]);

  await app.page.locator('[data-key^="cloud_backup_local_menu_bitcoin"]').tap();
  await app.key('cloud_backup_add_back_confirm').tap();
  await app.text('Wallet added back to the backup.').waitFor({ timeout: 30_000 });
  await expectOtherToSee('Bitcoin', 'TRON', 'Zano');

  await app.key('cloud_backup_erase').tap();
  await app.key('cloud_backup_erase_confirm').tap();
  await app.enterPin(readyPin);
  await app.text('Backup deleted.').waitFor({ timeout: 30_000 });
  expect(await app.key('cloud_backup_toggle').getAttribute('aria-checked')).toBe('false');
  expect(await objectsInCloud()).toEqual([]);
  // The other phone still has its wallet and its switch on. Its next backup must report the
  // deletion and not fill the folder again.
  await other.key('cloud_backup_back_up_now').tap();
  await other.shows('cloud_backup_error', 'The backup was deleted from your cloud folder.');
  expect(await objectsInCloud()).toEqual([]);
});

test('a cloud that is gone or full is explained, and the backup goes on when it is back', async () => {
  const app = await startApp({ cloud, wallets: ['bitcoin'], width: 360 });
  await app.enterPin(readyPin);
  await disturb(app, { error: { code: 'offline' } });
  await openCloudBackup(app);
  await app.key('cloud_backup_toggle').tap();
  await app.shows('cloud_backup_error', "Your cloud folder can't be reached right now.");
  expect(await app.key('cloud_backup_toggle').getAttribute('aria-checked')).toBe('false');

  // Only writing fails now. The switch went back to off after the first fault, so it has to be
  // tapped once more.
  await disturb(app, { method: 'put', error: { code: 'quota' } });
  await app.key('cloud_backup_toggle').tap();
  await app.shows('cloud_backup_error', 'The disk with your cloud folder is full.');
  expect(await app.overflow()).toEqual([]);

  await disturb(app);
  await app.key('cloud_backup_back_up_now').tap();
  await app.text('Backed up.').waitFor({ timeout: 30_000 });
  expect(await walletsInBackup(app)).toEqual(['Bitcoin Wallet Bitcoin · On this phone']);
  // Jumps seen so far are kept for comparison, so only one that the second, needless backup causes
  // fails the test.
  const earlierJumps = await findJumps(app.page);
  await app.key('cloud_backup_back_up_now').tap();
  await app.text('Already up to date.').waitFor();
  expect(await findJumps(app.page)).toEqual(earlierJumps);
});

test('computers that began with two passwords before they met both go on, and read what to do', async () => {
  // The second computer starts with a folder and a password of its own, so neither can know of the
  // other until the folders are merged.
  const slip = { cloud: await newCloud(), password: 'correct hrose' };
  const [first, second] = await Promise.all([
    startApp({ cloud, network: 'none', wallets: ['ethereum'], width: 360 }),
    startApp({ ...slip, network: 'none', wallets: ['bitcoin'], width: 360 }),
  ]);
  // Its clock says that it was there first.
  await second.shiftWallClock(-86_400_000);
  for (const app of [first, second]) {
    await app.enterPin(readyPin);
    await switchCloudBackupOn(app);
  }
  // Copying there and back leaves both folders with the files of both. Where a name exists twice,
  // the first copy overwrites the one in `slip.cloud`, so both end with the file from `cloud`.
  await cp(cloud, slip.cloud, { recursive: true });
  await cp(slip.cloud, cloud, { recursive: true });
  for (const app of [first, second]) {
    await app.key('cloud_backup_back_up_now').tap();
    await app.shows('cloud_backup_status', 'Start both with the same RIVEVIR_CLOUD_PASSWORD.', 30_000);
    // Each app still lists its own wallet alone, as the other's backup is under another password.
    expect(await walletsInBackup(app)).toHaveLength(1);
    expect(await app.overflow()).toEqual([]);
  }

  // Started without wallets, it opens on the welcome screen, from where a backup can be restored.
  const newcomer = await startApp({ cloud, password: 'another password', network: 'none', width: 360 });
  await newcomer.key('welcome_restore_backup').tap();
  await newcomer.key('backup_from_cloud').tap();
  await newcomer.text('Your cloud folder has another password.').waitFor();
});

test('the decoys of the first phone come back on the second one, behind a duress PIN of its own', async () => {
  const [first, second] = await Promise.all([
    startApp({ cloud, network: 'none', wallets: ['ethereum'] }),
    startApp({ cloud, network: 'none', wallets: ['bitcoin'], width: 360, reducesMotion: true }),
  ]);
  await first.enterPin(readyPin);
  await setUpDuress(first);
  await backToHome(first);
  await switchCloudBackupOn(first);
  await first.back();
  await backToHome(first);
  await first.key('home_header_settings').tap();
  await first.key('settings_duress').tap();
  // Decoys come a moment after the wallets.
  await first.shows('duress_backup_caption', 'Included in your cloud backup.', 30_000);
  await lock(first);
  await first.enterPin(duressPin);
  // Read after unlocking with the duress PIN, so this is the decoy's address and not that of the
  // real wallet.
  const decoy = await first.addressOf('Ethereum');
  await first.stop();

  await second.enterPin(readyPin);
  await switchCloudBackupOn(second);
  // The first phone's Ethereum wallet and its own Bitcoin wallet; decoys aren't listed here.
  expect(await walletsInBackup(second)).toHaveLength(2);
  await second.back();
  await backToHome(second);
  await second.key('home_header_settings').tap();
  await second.key('settings_duress').tap();
  await second.key('duress_backup_restore').tap({ timeout: 40_000 });
  await second.page.locator('[data-key^="duress_decoy_ethereum_"]').waitFor({ timeout: 40_000 });
  expect(await second.overflow()).toEqual([]);
  await second.key('duress_turn_on').tap();
  await second.key('duress_intro_cta').tap();
  // First the PIN in use, then the new duress PIN and its repetition.
  for (const pin of [readyPin, newDuressPin, newDuressPin]) {
    await second.enterPin(pin);
  }
  await second.key('duress_done_cta').tap();
  await lock(second);
  await second.enterPin(newDuressPin);
  // The duress PIN differs from the first phone's, yet the address is the same, so the decoy came
  // out of the backup and doesn't hang on the PIN.
  expect(await second.addressOf('Ethereum')).toBe(decoy);
});
