import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import type { App } from './app';

/** Phrases are read one by one, and some engines take their time. */
const longestWorkMs = 60_000;

/** A folder for the `cloud` of `startApp`, until the running test ends. */
export async function newCloud(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'wallet-cloud-'));
  onTestFinished(() => rm(folder, { recursive: true, force: true }));
  return folder;
}

/** From the home page to that of the cloud backup. */
export async function openCloudBackup(app: App): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_backup_manager').tap();
  await app.key('backup_manager_cloud').tap();
  await app.key('cloud_backup_explainer').waitFor();
}

/** From the home page. It ends on the page of the backup, with what that holds in sight. */
export async function switchCloudBackupOn(app: App): Promise<void> {
  await openCloudBackup(app);
  await app.key('cloud_backup_toggle').tap();
  await app.text('Cloud backup is on.').waitFor({ timeout: longestWorkMs });
}

/** What the page lists as in the backup: names, chains, and where the wallets are. */
export async function walletsInBackup(app: App): Promise<string[]> {
  const rows = await app.page.locator('[data-key^="cloud_backup_wallet_"]:not(button)').allInnerTexts();
  return rows.map((row) => row.replace(/\s+/g, ' ').trim());
}

/** Opens the menu of a wallet in the backup, and taps what it offers. */
export async function chooseForWallet(app: App, wallet: string, choice: string): Promise<void> {
  await app.page
    .locator('[data-key^="cloud_backup_wallet_"]:not(button)')
    .filter({ hasText: wallet })
    .getByRole('button')
    .tap();
  await app.key(choice).tap();
}
