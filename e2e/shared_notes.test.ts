import { cp } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { ledgerPath } from '../host/engines/zano/ledger_path';
import { payAddress } from '../host/engines/zano/pay_address';
import { createAppPaths } from '../host/storage/app_paths';
import type { App } from './driver/app';
import { readPhrase, restoreFrom } from './driver/phrases';
import { readyPin as pin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { NotesServer } from './servers/notes_server';
import { startServer } from './servers/start_server';

test('two who hold a wallet read each other’s notes, whatever becomes of the server', async () => {
  const server = await startServer(new NotesServer());
  const settings = { NOTES_API_URL: server.url };
  const ann = await startApp({ wallets: ['zano'], width: 360, settings });
  const t0 = Date.now(); const t = (l: string) => console.info(l, Date.now() - t0);
  await ann.enterPin(pin);
  const address = await ann.addressOf('Zano');
  await payAddress(ann.dataFolder, { address, amount: '12', ticker: 'ZANO' });
  const phrase = await readPhrase(ann, pin);
  t('phrase');

  const bob = await startApp({ width: 360, settings });
  await cp(ledgerOf(ann), ledgerOf(bob));
  await bob.key('chain_row_zano').tap();
  await restoreFrom(bob, phrase);
  await bob.choosePin(pin);
  t('restored');
  await share(ann, 'Annabelle');
  t('ann shares');
  // Before it has caught up it can't tell the key that all who hold it have.
  await bob.shows('home_sync_chip', 'Zano Wallet', 30_000);
  t('synced');
  await share(bob, 'Robert');
  t('bob shares');

  await bob.key('home_view_all').tap();
  await ann.key('home_view_all').tap();
  await paymentOf(ann).tap();
  await writeNote(ann, 'Apartment in May');
  await expect.poll(() => notesOfOthers(bob)).toBe('Annabelle\nApartment in May');
  t('read');

  server.faults = { push: { status: 429 } };
  await writeNote(ann, 'Apartment in June');
  await asksAgain(ann, server);
  server.faults = {};
  server.sendsGarbage = true;
  await asksAgain(ann, server);
  await server.stop();
  server.sendsGarbage = false;
  await writeNote(ann, 'Apartment in July');
  await ann.kill();
  await server.start();
  await ann.start();
  await ann.enterPin(pin);
  t('restarted');
  await expect.poll(() => notesOfOthers(bob)).toBe('Annabelle\nApartment in July');
  expect(server.recordCount).toBe(1);
  t('read');

  await ann.key('home_view_all').tap();
  await paymentOf(ann).tap();
  await ann.key('tx_note_delete').tap();
  await ann.key('tx_note_add').waitFor();
  await expect.poll(() => notesOfOthers(bob)).toBe('');
  t('deleted');
  expect(/annabelle|apartment/i.test(server.received.join())).toBe(false);
}, 120_000);

const ledgerOf = ({ dataFolder }: App) => createAppPaths(dataFolder).resolve(ledgerPath);

async function share(app: App, name: string): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_shared_notes').tap();
  await app.key('shared_notes_name_field').fill(name);
  await app.key('shared_notes_toggle').tap();
  await app.enterPin(pin);
  await app.page.locator('[data-key="shared_notes_toggle"][aria-checked="true"]').waitFor();
  await app.back();
  await app.back();
}

const paymentOf = ({ page }: App) => page.locator('[data-route="history"] [data-key^="tx_row_"]');

async function writeNote(app: App, text: string): Promise<void> {
  await app.key('tx_note_add').or(app.key('tx_note_edit')).tap();
  await app.key('tx_note_field').fill(text);
  await app.key('tx_note_save').tap();
  await app.shows('tx_note', text);
}

/** What the app finds when it comes to the front again, which it does as often as somebody looks. */
async function notesOfOthers(app: App): Promise<string> {
  await comeBack(app);
  await paymentOf(app).tap();
  await app.key('tx_note_add').waitFor();
  const [text = ''] = await app.key('tx_detail_co_holder_notes').locator('div').allInnerTexts();
  await app.key('push_header_back').last().tap();
  return text;
}

async function asksAgain(app: App, server: NotesServer): Promise<void> {
  const asked = server.requests.length;
  await comeBack(app);
  await expect.poll(() => server.requests.length).toBeGreaterThan(asked);
}

/** Long enough away to ask a server again that has failed. */
async function comeBack(app: App): Promise<void> {
  await app.background();
  await app.advanceClock(60_000);
  await app.resume();
}
