/*
 * Puts the three data sources on one `AppDatabase` over fake databases and checks them by what
 * they give back, not by their SQL. Writing a row whose key is already there replaces it, and rows
 * of another wallet stay untouched, which is why most tests write for a second wallet too. The
 * last test takes the database away and sorts the methods into those that reject and those that
 * read as empty.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { CacheException } from '../error/exceptions';
import { WalletTransfer } from '../wallet/wallet_transfer';
import { AppDatabase } from './app_database';
import { SentRecipient } from './sent_recipient';
import { SentRecipientsDataSource } from './sent_recipients_data_source';
import { type DirtyNoteRow, type SharedNoteRow, SharedNotesDataSource } from './shared_notes_data_source';
import { TxCacheDataSource } from './tx_cache_data_source';

let databases: FakeDatabases;
let transfers: TxCacheDataSource;
let recipients: SentRecipientsDataSource;
let notes: SharedNotesDataSource;
// New databases for each test. Nothing is opened yet: `AppDatabase` waits for the first call, so a
// test can still set `openError` beforehand.
beforeEach(() => {
  databases = new FakeDatabases();
  const appDatabase = new AppDatabase(databases, async () => '/databases/app.db');
  transfers = new TxCacheDataSource(appDatabase);
  recipients = new SentRecipientsDataSource(appDatabase);
  notes = new SharedNotesDataSource(appDatabase);
});

/**
 * The time is one millisecond before 1970, so a negative timestamp has to survive the round trip.
 */
const transfer = new WalletTransfer({
  txId: 'tx',
  assetId: 'ethereum:native',
  amount: 900n,
  incoming: false,
  confirmations: 3,
  timestamp: new Date(-1),
  comment: 'rent',
});

test('a transfer is cached as it was last seen, the one with the largest amount for each transaction', async () => {
  // Far more than a 64-bit integer holds, so the amount must come back exact without passing
  // through a number.
  const large = transfer.copyWith({ assetId: 'ethereum:0x1', amount: 10n ** 30n, incoming: true });
  // Three transfers of one transaction, with 900, 10^30 and 5. The largest stands in the middle,
  // so neither the first nor the last one written may win by its place.
  await transfers.upsertTransfers('w', [transfer, large, large.copyWith({ assetId: 'z', amount: 5n })], 1);
  // Seen again with 4 confirmations instead of 3: the newer sighting replaces the cached one.
  await transfers.upsertTransfers('w', [large.copyWith({ confirmations: 4 })], 2);
  await transfers.upsertTransfers('other', [transfer], 2);
  expect(await transfers.getTransfer('w', 'tx')).toEqual(large.copyWith({ confirmations: 4 }));
  expect(await transfers.getTransfer('other', 'tx')).toEqual(transfer);
  expect(await transfers.getTransfer('w', 'unknown')).toBeNull();
});

test('recipients are remembered for each wallet and transaction', async () => {
  const first = { walletId: 'w', txId: '1', address: 'addr', alias: '@bob' };
  // Has to come back letter for letter, as a value and not as a piece of the statement.
  const second = { walletId: 'w', txId: '2', address: "'; DROP TABLE sent_recipients", alias: '' };
  const other = { walletId: 'other', txId: '1', address: 'x', alias: '' };
  // The first two share wallet and transaction, so "addr" replaces "old". `other` has the same
  // transaction id in another wallet and must outlive the `forget` below.
  for (const row of [{ ...first, address: 'old' }, first, second, other]) {
    await recipients.remember(row);
  }
  expect(await recipients.recipientFor(first)).toEqual(new SentRecipient({ address: 'addr', alias: '@bob' }));
  expect([...(await recipients.allForWallet('w')).keys()]).toEqual(['1', '2']);
  await recipients.forget(first);
  expect(await recipients.recipientFor(first)).toBeNull();
  // The order of `allRows` is left open here.
  expect(await recipients.allRows()).toEqual(expect.arrayContaining([second, other]));
});

test('the oldest edits are pushed first, and one that changed meanwhile keeps waiting', async () => {
  const edit = (number: number): DirtyNoteRow => ({
    txHash: `tx${number}`,
    note: `note ${number}`,
    updatedAt: number,
    deleted: number % 2 === 0,
  });
  // Queued from the newest to the oldest, so the order expected below can come from `updatedAt`
  // alone, not from the order of writing.
  for (let number = 20; number >= 1; number--) {
    await notes.enqueueDirty(edit(number), 'w');
  }
  // One call hands out 15 of the 20, numbers 1 to 15; the others wait until these are cleared.
  expect(await notes.takeDirty('w')).toEqual(Array.from({ length: 15 }, (_, index) => edit(index + 1)));

  const changed = { ...edit(1), updatedAt: 100 };
  await notes.enqueueDirty(changed, 'w');
  // These are the edits as they were taken. Number 1 now has time 100 in the queue instead of 1,
  // so clearing it does nothing; number 2 is unchanged and goes.
  for (const pushed of [edit(1), edit(2)]) {
    await notes.clearDirtyIfUnchanged({ ...pushed, walletId: 'w' });
  }
  // Number 3 leads now, because the changed edit moved behind all others with its time of 100.
  expect((await notes.takeDirty('w'))[0]).toEqual(edit(3));
  for (let number = 3; number <= 20; number++) {
    await notes.clearDirtyIfUnchanged({ ...edit(number), walletId: 'w' });
  }
  expect(await notes.takeDirty('w')).toEqual([changed]);
});

test('notes of other devices are found by transaction and known by device', async () => {
  const note = (txHash: string, deviceId: string, updatedAt: number): SharedNoteRow => ({
    txHash,
    deviceId,
    updatedAt,
    author: 'Ann',
    note: 'lunch',
    deleted: false,
  });
  await notes.upsertRemote([note('a', '1', 5), note('a', '2', 6), note('b', '1', 7), note('c', '1', 8)], 'w');
  // Same transaction and device as before, so it takes the place of the row with time 6.
  await notes.upsertRemote([{ ...note('a', '2', 9), deleted: true }], 'w');
  await notes.upsertRemote([note('a', '3', 1)], 'other');
  // Keys are transaction and device joined by a bar. Asking for "a" twice makes no difference, the
  // unknown "x" gets no entry, and "c" is absent because nobody asked for it.
  expect(await notes.updatedAtFor(['a', 'b', 'a', 'x'], 'w')).toEqual(
    new Map([
      ['a|1', 5],
      ['a|2', 9],
      ['b|1', 7],
    ]),
  );
  // A deleted note is still handed out, with its mark, so it is up to the caller to leave it out.
  expect(await notes.forTx('a', 'w')).toEqual([note('a', '1', 5), { ...note('a', '2', 9), deleted: true }]);

  await notes.enqueueDirty(note('a', '', 1), 'w');
  // Clears both the notes of other devices and the queue, for this wallet alone.
  await notes.clearAll('w');
  expect([await notes.forTx('b', 'w'), await notes.takeDirty('w')]).toEqual([[], []]);
  expect(await notes.forTx('a', 'other')).toHaveLength(1);
});

test('without a database nothing is written in silence, and only what can be done without reads as empty', async () => {
  // Set before the first call, so the one failed open is shared by everything below.
  databases.openError = new Error('disk');
  const key = { walletId: 'w', txId: 'tx' };
  const note = { txHash: 'tx', deviceId: 'd', author: '', note: '', updatedAt: 1, deleted: false };
  // Single lookups are among those that reject: an answer of null would say that there is no such
  // row, which nobody can know here.
  const failing: Array<[message: string, work: () => Promise<unknown>]> = [
    ['Failed to cache transfers', () => transfers.upsertTransfers('w', [transfer], 1)],
    ['Failed to read cached transfer', () => transfers.getTransfer('w', 'tx')],
    ['Failed to remember recipient', () => recipients.remember({ ...key, address: '', alias: '' })],
    ['Failed to read recipient', () => recipients.recipientFor(key)],
    ['Failed to forget recipient', () => recipients.forget(key)],
    ['Failed to read recipients', () => recipients.allRows()],
    ['Failed to queue a shared note', () => notes.enqueueDirty(note, 'w')],
    ['Failed to clear a queued shared note', () => notes.clearDirtyIfUnchanged({ ...note, walletId: 'w' })],
    ['Failed to cache shared notes', () => notes.upsertRemote([note], 'w')],
    ['Failed to clear shared notes', () => notes.clearAll('w')],
  ];
  for (const [message, work] of failing) {
    // The text is the data source's own message followed by the error as a string, as
    // `accessCache` joins them.
    await expect(work()).rejects.toEqual(new CacheException(`${message}: Error: disk`));
  }
  expect(await recipients.allForWallet('w')).toEqual(new Map());
  expect(await notes.takeDirty('w')).toEqual([]);
  expect(await notes.updatedAtFor(['tx'], 'w')).toEqual(new Map());
  expect(await notes.forTx('tx', 'w')).toEqual([]);
  // Nothing to write needs no database.
  await transfers.upsertTransfers('w', [], 1);
  await notes.upsertRemote([], 'w');
});
