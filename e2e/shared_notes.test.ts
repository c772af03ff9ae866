/*
 * Runs two apps that hold the same wallet against one notes server. Ann writes, changes and
 * deletes a note while the server refuses, sends garbage or is down, and Bob must end up with her
 * latest state each time he looks. Ann's app stays on the open payment between her notes, whereas
 * Bob's returns to the history after each look, so that a look can be repeated. At the end, what
 * the server received is searched for readable text.
 */
import { cp } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { ledgerPath } from '../host/engines/zano/ledger_path';
import { payAddress } from '../host/engines/zano/pay_address';
import { createAppPaths } from '../host/storage/app_paths';
import { startServer } from '../practice/servers/start_server';
import { NotesServer } from '../practice/services/notes_server';
import type { App } from './driver/app';
import { readPhrase, restoreFrom } from './driver/phrases';
import { readyPin as pin } from './driver/ready_folder';
import { shareNotes } from './driver/share_notes';
import { startApp } from './driver/start_app';

test('two who hold a wallet read each other’s notes, whatever becomes of the server', async () => {
  const server = await startServer(new NotesServer());
  const settings = { NOTES_API_URL: server.url };
  const ann = await startApp({ wallets: ['zano'], width: 360, settings });
  await ann.enterPin(pin);
  const address = await ann.addressOf('Zano');
  await payAddress(ann.dataFolder, { address, amount: '12', ticker: 'ZANO' });
  const phrase = await readPhrase(ann, pin);

  const bob = await startApp({ width: 360, settings });
  await bob.configureEngine('zano', { scanSpeed: 100_000_000 });
  // Bob's app gets a copy of the ledger before it restores the wallet, so that it finds the same
  // payment there.
  await cp(ledgerOf(ann), ledgerOf(bob));
  await bob.key('chain_row_zano').tap();
  await restoreFrom(bob, phrase);
  await bob.choosePin(pin);
  await shareNotes(ann, 'Annabelle', pin);
  // Before it has caught up it can't tell the key that all who hold it have.
  await bob.showsName('Zano Wallet');
  await shareNotes(bob, 'Robert', pin);

  await bob.key('home_view_all').tap();
  await ann.key('home_view_all').tap();
  await paymentOf(ann).tap();
  await writeNote(ann, 'Apartment in May');
  await expect.poll(() => notesOfOthers(bob, server)).toEqual(['Annabelle', 'Apartment in May']);

  // The server turns the change away, so "June" has to wait on Ann's phone. Garbage instead of
  // answers must not harm it either.
  server.faults = { push: { status: 429 } };
  await writeNote(ann, 'Apartment in June');
  await comeBack(ann, server);
  server.faults = {};
  server.sendsGarbage = true;
  await comeBack(ann, server);
  await server.stop();
  server.sendsGarbage = false;
  // Written while the server is down, and the app is killed right after. The note reaches Bob only
  // if it was stored on the phone and is sent after the restart.
  await writeNote(ann, 'Apartment in July');
  await ann.kill();
  await server.start();
  await ann.start();
  await ann.enterPin(pin);
  await expect.poll(() => notesOfOthers(bob, server)).toEqual(['Annabelle', 'Apartment in July']);
  // Three texts, yet one record: a change replaces what was there.
  expect(server.recordCount).toBe(1);

  await ann.key('home_view_all').tap();
  await paymentOf(ann).tap();
  await ann.key('tx_note_delete').tap();
  await ann.key('tx_note_add').waitFor();
  await expect.poll(() => notesOfOthers(bob, server)).toEqual([]);
  // Neither Ann's name nor any of her notes may have reached the server in readable form.
  expect(/annabelle|apartment/i.test(server.received.join())).toBe(false);
});

const ledgerOf = ({ dataFolder }: App) => createAppPaths(dataFolder).resolve(ledgerPath);

/**
 * Fits one payment only, which is all this wallet has: a tap fails when several rows match.
 */
const paymentOf = ({ page }: App) => page.locator('[data-route="history"] [data-key^="tx_row_"]');

/**
 * The payment must be open. Whether it has a note already decides which of the two buttons is
 * there.
 */
async function writeNote(app: App, text: string): Promise<void> {
  await app.key('tx_note_add').or(app.key('tx_note_edit')).tap();
  await app.key('tx_note_field').fill(text);
  await app.key('tx_note_save').tap();
  await app.shows('tx_note', text);
}

/** As somebody reads them who comes back to the app and opens the payment. */
async function notesOfOthers(app: App, server: NotesServer): Promise<string[]> {
  // Starts and ends in the history, so `expect.poll` can call it again and again until the notes
  // have arrived.
  await comeBack(app, server);
  await paymentOf(app).tap();
  const payment = app.page.locator('[data-route="transactionDetail"]');
  await payment.getByText('Your note').waitFor(); // It says "Private note" until all notes are read.
  // This doesn't wait for lines to appear, and gives an empty list when nobody else has a note.
  const lines = await payment.getByTestId('tx_detail_co_holder_notes').locator('p').allInnerTexts();
  await payment.getByTestId('push_header_back').tap();
  await payment.waitFor({ state: 'detached' });
  return lines;
}

/** After a time that is long enough for a server that has failed. Then the app asks it again. */
async function comeBack(app: App, server: NotesServer): Promise<void> {
  // Counted before the app leaves, so that only a new request ends the wait below. The server must
  // be running, or the count never grows.
  const asked = server.requests.length;
  await app.background();
  await app.advanceClock(60_000);
  await app.resume();
  await expect.poll(() => server.requests.length).toBeGreaterThan(asked);
}
