/*
 * Runs the sync service end to end: several installations hold the same wallet and exchange notes
 * through a practice server that is started anew for each test. Databases, preferences and clock
 * are fakes, while requests really travel by fetch and the passes run on real timers of a few
 * milliseconds. Tests therefore poll for a result, and move the fake clock where a wait after a
 * failure has to run out. Faults are set on the server, or by making a store or preference call
 * fail.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { StorageMessages } from '#/l10n/storage_messages';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { FakeHttp } from '#/platform/http/fake_http';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { startServer } from '../../../practice/servers/start_server';
import { NotesServer } from '../../../practice/services/notes_server';
import { CoinType } from '../coins/coin_type';
import { AppDatabase } from '../database/app_database';
import { SharedNotesDataSource } from '../database/shared_notes_data_source';
import { EngineBusyException } from '../error/exceptions';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { StorageLosses } from '../storage/storage_losses';
import { AppLogger } from '../utils/logger';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { WalletKeyMaterial } from '../wallet/wallet_key_material';
import { SharedNotesConfigStore } from './shared_notes_config_store';
import type { LocalNoteSnapshot } from './shared_notes_parts';
import { SharedNotesSyncService } from './shared_notes_sync_service';

/**
 * Padded to 64 hex digits, the length of a real hash: 1 becomes sixty-three zeros and a 1.
 */
const txHash = (number: number) => number.toString(16).padStart(64, '0');
const tx = txHash(1);
const walletId = 'w';

let server: NotesServer;
let lines: string[];
beforeEach(async () => {
  lines = [];
  // Only warnings are kept, so the tests can look for a failure by its log line.
  AppLogger.init(({ level, message }) => level === 'warning' && lines.push(message));
  server = await startServer(new NotesServer());
});
afterEach(() => AppLogger.init());

/** The app on one device, with a wallet that others hold as well. Its passes come soon after each other. */
class Installation {
  readonly session = new WalletSessionManager();
  readonly clock = new FakeClock();
  readonly localNotes: LocalNoteSnapshot[] = [];
  readonly preferences = new FakePreferences();
  readonly config = new SharedNotesConfigStore(this.preferences);
  readonly losses = new StorageLosses();
  readonly store = new SharedNotesDataSource(new AppDatabase(new FakeDatabases(), async () => '/app.db'));
  readonly service: SharedNotesSyncService;
  /** What it sends next is on its way until this resolves. */
  nextPushArrives: Promise<void> | null = null;

  constructor(passMs = 20) {
    const http = new FakeHttp(async ({ url, method, headers, body }) => {
      // Only a POST is held back, so pulls go on while a push is on its way.
      const arrives = method === 'POST' ? this.nextPushArrives : null;
      if (arrives) {
        // Cleared before the wait: the next push isn't held, and a test can see by the null that
        // this one has set out.
        this.nextPushArrives = null;
        await arrives;
      }
      // fetch throws on a GET that has a body, even an empty string, hence null.
      const response = await fetch(url, { method, headers, body: body || null });
      return { status: response.status, body: await response.text() };
    });
    this.service = new SharedNotesSyncService(
      {
        session: this.session,
        config: this.config,
        store: this.store,
        http: http.clients,
        apiUrl: server.url,
        clock: this.clock,
        // The array is handed over as it is at the time of the call, so a test can add notes after
        // the installation was made.
        loadLocalNotes: async () => this.localNotes,
        losses: this.losses,
      },
      { pass: passMs, editPause: 10, betweenPulls: 0, betweenBatches: 1, betweenUploads: 1 },
    );
    this.service.start();
    this.open();
    // Ends the session with the test, so that its passes don't run on into the next one.
    onTestFinished(() => this.session.clear());
  }

  static async sharing(author: string, passMs?: number): Promise<Installation> {
    const installation = new Installation(passMs);
    expect(await installation.service.enable(author)).toBe('ok');
    return installation;
  }

  /**
   * The same wallet id and view key by default, so that all installations hold one wallet and can
   * open each other's notes.
   */
  open(coin = CoinType.zano, secretViewKey = '0a'.repeat(32)): FakeLifecycleWallet {
    const wallet = FakeLifecycleWallet.opened(coin);
    wallet.keyMaterial = new WalletKeyMaterial({ secretViewKey });
    this.session.begin(walletId, wallet);
    return wallet;
  }

  write(note: string, txId = tx): void {
    // Gives every edit a time of its own, which matters because a sent edit is cleared by its
    // updatedAt. Tests that count milliseconds must include this one.
    this.clock.advance(1);
    // An empty note stands for a deletion.
    void this.service.recordLocalEdit({ txId, note, deleted: note === '' });
  }

  /** "Ann: rent" */
  async read(txId = tx): Promise<string[]> {
    return (await this.service.coHolderNotesFor(txId)).map(({ author, note }) => `${author}: ${note}`);
  }
}

test('a note reaches the others who hold the wallet, changes there and goes', async () => {
  // The spaces around the name are there to be trimmed by sanitizeAuthor.
  const ann = await Installation.sharing(' Annabelle ');
  const bob = await Installation.sharing('Bob');
  ann.write('apartment');
  await expect.poll(() => bob.read()).toEqual(['Annabelle: apartment']);
  bob.write('paid');
  ann.write('apartment, June');
  await expect.poll(() => bob.read()).toEqual(['Annabelle: apartment, June']);
  await expect.poll(() => ann.read()).toEqual(['Bob: paid']);
  ann.write('');
  await expect.poll(() => bob.read()).toEqual([]);
  // One record for each device and transaction: Ann's three edits share a record id, and her
  // deletion is still a record, next to Bob's.
  expect(server.recordCount).toBe(2);
  // The server must never have received a name or a note in readable form.
  expect(/annabelle|apartment/i.test(server.received.join())).toBe(false);
});

test('a note changes and goes for the others too after the clock was set back', async () => {
  const ann = new Installation();
  ann.localNotes.push({ txId: tx, note: 'rent', updatedAt: ann.clock.now() });
  await ann.service.enable('Ann');
  const bob = await Installation.sharing('Bob');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent']);
  // Back by an hour, so the wall clock now reads earlier than the updatedAt that the others
  // already have.
  ann.clock.setWall(ann.clock.now() - 3_600_000);
  ann.write('rent, May');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent, May']);
  ann.write('');
  await expect.poll(() => bob.read()).toEqual([]);
});

test('a note that changed between two sharings, with the clock set back, is new to the others', async () => {
  const ann = await Installation.sharing('Ann');
  const bob = await Installation.sharing('Bob');
  ann.write('rent');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent']);
  await ann.service.disable();
  ann.clock.setWall(ann.clock.now() - 3_600_000);
  // The time comes from the service and not from the clock, which is an hour behind the edit sent
  // before.
  ann.localNotes.push({ txId: tx, note: 'rent, May', updatedAt: ann.service.timeOfEdit(walletId) });
  await ann.service.enable('Ann');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent, May']);
});

test('a note that was deleted after the app ended while sharing was switched on is never sent', async () => {
  const ann = new Installation();
  // As the end of the app left it: queued, and sharing not on yet.
  await ann.store.enqueueDirty({ txHash: tx, note: 'secret', updatedAt: 1, deleted: false }, walletId);
  // The queued note isn't among the local ones, which is how its deletion shows. Only this other
  // note may go up, hence one record at the end.
  ann.localNotes.push({ txId: txHash(2), note: 'rent', updatedAt: 2 });
  await ann.service.enable('Ann');
  await expect.poll(() => ann.store.takeDirty(walletId)).toEqual([]);
  expect(server.recordCount).toBe(1);
});

test('who switches sharing on twice loses no edit that waits', async () => {
  const ann = await Installation.sharing('Ann');
  const bob = await Installation.sharing('Bob');
  ann.write('rent');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent']);
  await server.stop();
  // The deletion waits in the queue, and no local note stands for it. Switching on again must keep
  // it, unlike the leftover queue of a wallet that didn't share yet.
  ann.write('');
  await expect.poll(() => ann.store.takeDirty(walletId)).toHaveLength(1);
  await ann.service.enable('Ann');
  await server.start();
  const readLater = () => {
    // Whoever has asked the dead server rests for a while.
    for (const { clock } of [ann, bob]) {
      // Moves on at every poll, so even the longest wait of 120 seconds is over after two of them.
      clock.advance(60_000);
    }
    return bob.read();
  };
  await expect.poll(readLater).toEqual([]);
});

test('edits are sent together, as soon as nothing more is edited', async () => {
  // A minute between passes outlasts the test, so what is sent after the first pull is due to the
  // pause in editing.
  const ann = await Installation.sharing('Ann', 60_000);
  await expect.poll(() => server.requests).toHaveLength(1);
  ann.write('rent');
  ann.write('rent, May');
  ann.write('sold', txHash(2));
  await expect.poll(() => server.recordCount).toBe(2);
  // Three edits, two of them to the same transaction, go up in a single POST.
  expect(server.requests.map((request) => request.slice(0, 4))).toEqual(['GET ', 'POST']);
});

test('whoever begins to share sends the notes that the wallet has, and gets all of the others', async () => {
  const ann = new Installation();
  for (let number = 0; number < 40; number += 1) {
    ann.localNotes.push({ txId: txHash(number), note: `note ${number}`, updatedAt: number + 1 });
  }
  // Must be left out: the server ends up with 40 records, not 41.
  ann.localNotes.push({ txId: 'not a hash', note: 'private', updatedAt: 1 });
  ann.service.pause(); // The person went to another app meanwhile.
  await ann.service.enable('Ann');
  await expect.poll(() => server.recordCount).toBe(40);

  // Forty records now take at least twenty pulls, so Bob gets note 0 and note 39 only if he
  // follows the cursor from page to page.
  server.largestPage = 2;
  const bob = await Installation.sharing('Bob');
  await expect.poll(() => bob.read(txHash(39))).toEqual(['Ann: note 39']);
  expect(await bob.read(txHash(0))).toEqual(['Ann: note 0']);
});

test('sharing is on only when the notes that the wallet has are queued', async () => {
  const ann = new Installation();
  ann.localNotes.push({ txId: tx, note: 'rent', updatedAt: 1 });
  const written = Promise.withResolvers<void>();
  // The first write to the queue hangs until the test resolves it, which holds enable between
  // queueing and switching on.
  const queue = vi.spyOn(ann.store, 'enqueueDirty').mockReturnValueOnce(written.promise);
  const result = ann.service.enable('Ann');
  await expect.poll(() => queue.mock.calls.length).toBe(1);
  expect(ann.service.isEnabled(walletId)).toBe(false);
  written.resolve();
  expect([await result, ann.service.isEnabled(walletId)]).toEqual(['ok', true]);
});

test('what the server refuses or loses waits, and arrives once', async () => {
  const ann = await Installation.sharing('Ann');
  await expect.poll(() => server.requests.length).toBeGreaterThan(0);
  // Splice empties the log at each poll, so a line from an earlier step can't satisfy a later one.
  const fails = async (outcome: string) =>
    expect.poll(() => lines.splice(0).some((line) => line.includes(outcome))).toBe(true);
  server.faults = { push: { status: 429 } };
  ann.write('rent');
  await fails('push: rateLimited (HTTP 429)');
  server.faults = { push: { losesAnswer: true } };
  // The first wait is 15,000 ms. These 14,998 and the 1 from write leave it one short, and the
  // advance by 1 further down completes it.
  ann.clock.advance(14_998);
  const asked = server.requests.length;
  ann.write('rent, May');
  // Real time for about three passes of 20 ms, none of which may ask the server.
  await new Promise((resolve) => setTimeout(resolve, 60));
  expect(server.requests).toHaveLength(asked);
  ann.clock.advance(1);
  await fails('push: transient');
  server.faults = {};
  server.sendsGarbage = true;
  // 15 seconds are enough because a pull that went well has set the count of failures back to 0
  // before the push failed.
  ann.clock.advance(15_000);
  await fails('pull: transient (HTTP 200)');
  await server.stop();
  // The garbage was the second failure in a row, so the wait is 15,000 * 2 = 30,000 ms.
  ann.clock.advance(30_000);
  await fails('pull: transient');
  await server.start();
  server.sendsGarbage = false;
  // The longest wait there is, so it covers the 60,000 ms due after the third failure.
  ann.clock.advance(120_000);

  const bob = await Installation.sharing('Bob');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent, May']);
  await expect.poll(() => ann.store.takeDirty(walletId)).toEqual([]);
  // The push whose answer was lost is repeated under the same record id and adds no second record.
  expect(server.recordCount).toBe(1);
});

test('a server without notes is left alone until the app comes to the front again', async () => {
  server.faults = { pull: { status: 404 } };
  const ann = await Installation.sharing('Ann');
  await expect.poll(() => lines).toContain('Shared notes pull: unavailable (HTTP 404)');
  const asked = server.requests.length;
  ann.write('rent');
  // Far beyond the longest wait of 120,000 ms: time alone doesn't end unavailable.
  ann.clock.advance(1_000_000);
  await new Promise((resolve) => setTimeout(resolve, 60));
  expect(server.requests).toHaveLength(asked);
  server.faults = {};
  ann.service.pause();
  ann.service.resume();
  await expect.poll(() => server.recordCount).toBe(1);
});

test('an edit never overtakes the one before it, even when the wallet was closed meanwhile', async () => {
  const ann = await Installation.sharing('Ann');
  const way = Promise.withResolvers<void>();
  ann.nextPushArrives = way.promise;
  ann.write('rent');
  // Null means that the push of the first edit has set out and is being held.
  await expect.poll(() => ann.nextPushArrives === null).toBe(true);
  ann.session.lock();
  ann.open();
  ann.write('rent, May');
  // Time enough for the second edit to go out if it didn't wait for the first. Arriving late, the
  // older text would then replace the newer one.
  await new Promise((resolve) => setTimeout(resolve, 60));
  way.resolve();
  await expect.poll(() => ann.store.takeDirty(walletId)).toEqual([]);
  await expect.poll(() => server.recordCount).toBe(1);
  const bob = await Installation.sharing('Bob');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent, May']);
});

test('a page that could not be stored comes again', async () => {
  const ann = await Installation.sharing('Ann');
  ann.write('rent');
  await expect.poll(() => server.recordCount).toBe(1);
  const bob = new Installation();
  // Only the first write fails. The cursor may move only after a page is stored, otherwise Ann's
  // note would be skipped for good.
  const upsert = vi.spyOn(bob.store, 'upsertRemote').mockRejectedValueOnce(new Error('disk'));
  await bob.service.enable('Bob');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent']);
  expect(upsert.mock.calls.length).toBeGreaterThan(1);
  expect(lines).toContain('Shared notes: could not cache a pulled page (Error: disk)');
});

test.each([
  ['the app locks', (bob: Installation) => bob.session.lock()],
  [
    'another wallet opens',
    (bob: Installation) => bob.session.begin('other', FakeLifecycleWallet.opened(CoinType.zano)),
  ],
  ['another profile is loaded', (bob: Installation) => bob.service.resetForProfile()],
  ['sharing ends', (bob: Installation) => bob.service.disable()],
])('an answer that comes when %s is dropped', async (_name, happen) => {
  const ann = await Installation.sharing('Ann');
  ann.write('rent');
  await expect.poll(() => server.recordCount).toBe(1);
  const bob = new Installation();
  const upsert = vi.spyOn(bob.store, 'upsertRemote');
  // Keeps the answer on its way for 50 ms, so that the event happens between request and answer.
  server.delayMs = 50;
  const asked = server.requests.length;
  await bob.service.enable('Bob');
  ann.session.clear();
  await expect.poll(() => server.requests.length).toBeGreaterThan(asked);
  await happen(bob);
  // Three times the server's delay, so the answer has had time to come in and be dropped.
  await new Promise((resolve) => setTimeout(resolve, 150));
  expect(upsert).not.toHaveBeenCalled();
  // Had the cursor moved without the page being stored, the note would be missing when sharing
  // goes on.
  expect(bob.config.cursor(walletId)).toBe(0);
});

test('ending it forgets what the others wrote, and begins anew later', async () => {
  const ann = await Installation.sharing('Ann');
  const bob = await Installation.sharing('Bob');
  ann.write('rent');
  await expect.poll(() => bob.read()).toEqual(['Ann: rent']);
  await bob.service.disable();
  expect(bob.service.isEnabledForSession()).toBe(false);
  expect(await bob.store.forTx(tx, walletId)).toEqual([]);
  bob.write('private');
  // An edit made while sharing is off isn't queued, so it can't go up when sharing is switched on
  // again.
  expect(await bob.store.takeDirty(walletId)).toEqual([]);
  await bob.service.enable('Bob');
  // Ann hasn't written again, so her note comes back only if the cursor was reset and Bob reads
  // from the beginning.
  await expect.poll(() => bob.read()).toEqual(['Ann: rent']);
});

test('a wallet that is busy, of another coin or closed does not begin to share', async () => {
  const ann = new Installation();
  ann.open().failNext('getKeyMaterial', new EngineBusyException('a secret'));
  expect(await ann.service.enable('Ann')).toBe('walletBusy');
  ann.open(CoinType.monero);
  expect(await ann.service.enable('Ann')).toBe('unavailable');
  ann.session.clear();
  expect(await ann.service.enable('Ann')).toBe('unavailable');
  expect(ann.service.isEnabled(walletId)).toBe(false);
  // The log has the kind of the exception but not its text, which could hold a secret.
  expect(lines).toContain('Shared notes: view key unavailable (EngineBusyException); staying local');
  expect(lines.join()).not.toContain('a secret');
});

test('a wallet that shares goes on when it is opened again', async () => {
  const ann = await Installation.sharing('Ann');
  await server.stop();
  ann.write('rent');
  // With the server stopped the edit can only wait in the store, and it has to outlast the locked
  // session.
  await expect.poll(() => ann.store.takeDirty(walletId)).toHaveLength(1);
  ann.session.lock();
  expect(ann.service.isEnabledForSession()).toBe(false);
  await server.start();
  ann.open();
  expect(ann.service.isEnabledForSession()).toBe(true);
  await expect.poll(() => server.recordCount).toBe(1);
});

test('whoever ends the sharing on a full disk hears that it may come back', async () => {
  const ann = await Installation.sharing('Ann');
  expect(ann.losses.first).toBeNull();
  // From here on saving fails. Sharing must still end for this session, and the loss is reported
  // because the stored setting couldn't be changed.
  ann.preferences.fail = () => new Error('ENOSPC');
  await ann.service.disable();
  expect([ann.service.isEnabledForSession(), ann.losses.first]).toEqual([false, StorageMessages.notSaved]);
});
