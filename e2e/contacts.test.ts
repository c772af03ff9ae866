/*
 * Tries the address book against a crash, a damaged file, thousands of entries and a key held
 * down. Two tests reach past the screen into `support/contacts.json` in the app's data folder, and
 * change it only while the host is stopped, so that the running app can't write over it and reads
 * it at the next start. Each start begins locked, which is why `openBook` enters the PIN first.
 */
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { addMoneroContact } from './driver/add_monero_contact';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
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
  // No orderly end, so the contact has to be on disk by the time its name shows.
  await app.kill();

  await app.start();
  await openBook(app);
  await app.key('contacts_chain_tab_monero').filter({ hasText: 'Monero 1' }).tap();
  await app.text('Grandmother').waitFor();
  await app.stop();

  // Without its last 20 characters the JSON breaks off and can't be parsed.
  const half = (await readFile(file, 'utf8')).slice(0, -20);
  await writeFile(file, half);
  await app.start();
  await openBook(app);
  await app.text('Your contacts were damaged').waitFor();
  await app.key('storage_loss_read').tap();
  await addMoneroContact(app, 'Grandma');
  await app.text('Grandma').waitFor();
  // Checked after a new contact was added, so the copy must outlive that too, character for
  // character.
  expect(await readFile(`${file}.corrupt`, 'utf8')).toBe(half);
});

test('of thousands of contacts those in sight are drawn, in the book and on "Send"', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.stop();
  const contacts = Array.from({ length: 3_000 }, (_, index) => ({
    id: `${index}`,
    name: `Person ${index}`,
    alias: `person${index}`,
    createdAt: index,
    updatedAt: index,
  }));
  await writeFile(join(app.dataFolder, 'support/contacts.json'), JSON.stringify({ version: 2, contacts }));
  await app.start();
  await openBook(app);

  const rows = app.page.locator('button[data-key^="contact_"]:has(bdi)');
  const scrollThrough = async () => {
    const names = new Set<string | null>();
    const seeMore = async () => {
      // Scrolling to the last row drawn makes the list draw further ones, whose last has a new
      // name. Four different names prove that it moves on, while fewer than 60 of the 3,000 rows
      // exist at each look.
      await rows.last().scrollIntoViewIfNeeded();
      names.add(await rows.last().textContent());
      expect(await rows.count()).toBeLessThan(60);
      return names.size;
    };
    await expect.poll(seeMore).toBeGreaterThan(3);
  };
  await scrollThrough();
  await backToHome(app);
  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  // Each alias contains this word, so the search narrows nothing down and the list stays long.
  await app.page.keyboard.type('person');
  await scrollThrough();
});

test('a key that is held down deletes no contact, and who takes a deletion back with keys can go on with them', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360 });
  const { keyboard } = app.page;
  await openBook(app);
  await addMoneroContact(app, 'Grandmother');
  await app.key('contacts_chain_tab_monero').tap();
  await app.key('contact_delete').focus();
  for (let times = 0; times < 25; times += 1) {
    await keyboard.down('Enter'); // From the second time on it repeats itself.
    await app.page.waitForTimeout(30);
  }
  await keyboard.up('Enter');
  await app.text('Grandmother').waitFor();
  await app.advanceClock(5_000); // As long as a screen reader may need to say what the button does now.
  await app.page.waitForTimeout(600); // The clock of the keys goes on by itself.
  // The held key got the button no further than asking; one fresh press is enough to delete.
  await keyboard.press('Enter');
  await app.text('Grandmother').waitFor({ state: 'detached' });

  await app.page.getByRole('button', { name: 'Undo' }).waitFor();
  await keyboard.press('Tab'); // Before whatever else the page has.
  await keyboard.press('Enter');
  await app.text('Grandmother').waitFor();
  // Focus that fell back to the page's body would give null here, and the person would have lost
  // their place.
  expect(
    await app.page.evaluate(() => document.activeElement?.closest('[data-route="contacts"]')),
  ).not.toBeNull();
});
