import type { App } from './app';

export const backupPassword = 'a horse, a battery';

/** From now on the phone writes saved files into a place of its own, as if the person had chosen one. */
export async function answerSaveDialogs({ page }: App): Promise<void> {
  await page.evaluate(() => {
    window.showSaveFilePicker = async () => {
      const folder = await navigator.storage.getDirectory();
      return (await folder.getFileHandle('saved', { create: true })) as never;
    };
  });
}

/** From the home page to the password of a new backup file. */
export async function openNewBackupFile(app: App, pin: string): Promise<void> {
  await answerSaveDialogs(app);
  await app.key('home_header_settings').tap();
  await app.key('settings_backup_manager').tap();
  await app.key('backup_manager_create').tap();
  await app.key('backup_to_files').tap();
  await app.enterPin(pin);
  await app.key('backup_password').fill(backupPassword);
  await app.key('backup_password_confirm').fill(backupPassword);
}

/** Null: there is none. */
export async function readSavedFile({ page }: App): Promise<Buffer | null> {
  const bytes = await page.evaluate(async () => {
    const folder = await navigator.storage.getDirectory();
    for await (const file of folder.values()) {
      if (file instanceof FileSystemFileHandle) {
        return [...new Uint8Array(await (await file.getFile()).arrayBuffer())];
      }
    }
    return null;
  });
  return bytes && Buffer.from(bytes);
}

/** Does what leads to the phone's dialog, and chooses the file there. */
export async function chooseFileAt(app: App, open: () => Promise<void>, file: Buffer): Promise<void> {
  const [chooser] = await Promise.all([app.page.waitForEvent('filechooser'), open()]);
  await chooser.setFiles({ name: 'a file', mimeType: '', buffer: file });
}

/** From the choice of the file to what it holds. */
export async function openBackupFile(app: App, open: () => Promise<void>, file: Buffer): Promise<void> {
  await chooseFileAt(app, open, file);
  await app.page.locator('[data-key="backup_open_password"]:focus').waitFor();
  await app.page.keyboard.type(`${backupPassword}\n`);
}
