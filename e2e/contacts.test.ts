import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const monero =
  '44AFFq5kSiGBoZ4NMDwYtN18obc8AemS33DsVyhBWjNjwJAKnh3fZ1bg4Et8CDJzHtW8pJ5jXW9zVpFKYZ3bBRw9NHrvcw2';

async function openBook(app: App): Promise<void> {
  await app.enterPin(readyPin);
  await app.key('home_header_settings').tap();
  await app.key('settings_contacts').tap();
}

async function addMonero(app: App, name: string): Promise<void> {
  await app.key('contacts_add').tap();
  await app.key('contact_chain_chip_monero').tap();
  await app.key('contact_name_field').fill(name);
  await app.key('contact_address_field').fill(monero);
  await app.text('✓ 44AFFq…Hrvcw2').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('contact_save').tap();
}

test('the address book outlives a crash, and what is left of a damaged one is kept', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  const file = join(app.dataFolder, 'support/contacts.json');
  await openBook(app);
  await app.text('No contacts yet').waitFor();
  await addMonero(app, 'Grandmother');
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
  await addMonero(app, 'Grandma');
  await app.text('Grandma').waitFor();
  expect(await readFile(`${file}.corrupt`, 'utf8')).toBe(half);
});
