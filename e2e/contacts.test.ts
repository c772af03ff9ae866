import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { addMoneroContact } from './driver/add_monero_contact';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

async function openBook(app: App): Promise<void> {
  await app.enterPin(readyPin);
  await app.key('home_header_settings').tap();
  await app.key('settings_contacts').tap();
}

test('the address book outlives a crash, and what is left of a damaged one is kept', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  const file = join(app.dataFolder, 'support/contacts.json');
  await openBook(app);
  await app.text('No contacts yet').waitFor();
  await addMoneroContact(app, 'Grandmother');
  await app.text('Grandmother').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.kill();

  await app.start();
  await openBook(app);
  await app.key('contacts_chain_tab_monero').filter({ hasText: 'Monero 1' }).tap();
  await app.text('Grandmother').waitFor();
  await app.stop();

  const half = (await readFile(file, 'utf8')).slice(0, -20);
  await writeFile(file, half);
  await app.start();
  await openBook(app);
  await app.text('Your contacts were damaged').waitFor();
  await app.key('storage_loss_read').tap();
  await addMoneroContact(app, 'Grandma');
  await app.text('Grandma').waitFor();
  expect(await readFile(`${file}.corrupt`, 'utf8')).toBe(half);
});
