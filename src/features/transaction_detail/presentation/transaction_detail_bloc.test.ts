/*
 * Runs the bloc with the real use cases and repositories over fake databases that are new for each
 * test, with shared notes switched off. A helper opens a bloc and waits until it is ready; another
 * sends a note event and waits until the write has ended. Opening a second bloc on the same data
 * plays the part of a later visit, and so shows what was really stored.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { AppDatabase } from '#/core/database/app_database';
import { TxCacheDataSource } from '#/core/database/tx_cache_data_source';
import { CacheFailure } from '#/core/error/failures';
import { DeleteNote } from '#/core/notes/delete_note';
import { GetNote } from '#/core/notes/get_note';
import { NoteRepositoryImpl } from '#/core/notes/note_repository_impl';
import { NotesLocalDataSource } from '#/core/notes/notes_local_data_source';
import { SaveNote } from '#/core/notes/save_note';
import { SaveNoteParams } from '#/core/notes/save_note_params';
import { sharedNotesOff } from '#/core/shared_notes/testing/shared_notes_off';
import { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { CachedTransferRepositoryImpl } from '../data/cached_transfer_repository_impl';
import { GetCachedTransfer } from '../domain/get_cached_transfer';
import { TransactionDetailBloc } from './transaction_detail_bloc';
import {
  TransactionDetailNoteCleared,
  TransactionDetailNoteSaved,
  TransactionDetailRefreshed,
  TransactionDetailStarted,
} from './transaction_detail_event';

/**
 * The tests share this transfer and vary it through copies. Its time is fixed, so what comes back
 * from the cache can be compared as a whole.
 */
const transfer = new WalletTransfer({
  txId: 'tx',
  assetId: 'bitcoin:native',
  amount: 5n,
  incoming: true,
  confirmations: 1,
  timestamp: new Date(1),
});
/**
 * The tests write their cache rows under this same wallet id, so that the bloc's reads find them.
 */
const session = { walletId: 'wallet' };

let databases: FakeDatabases;
let cache: TxCacheDataSource;
let notes: NoteRepositoryImpl;
beforeEach(() => {
  databases = new FakeDatabases();
  const database = new AppDatabase(databases, async () => '/databases/app.db');
  cache = new TxCacheDataSource(database);
  notes = new NoteRepositoryImpl({
    notes: new NotesLocalDataSource(database),
    session,
    sharedNotes: sharedNotesOff,
  });
});

/**
 * With null it plays a page that was opened by the id alone. Ready means that the note has been
 * read as well, since the bloc emits both together.
 */
async function open(given: WalletTransfer | null): Promise<TransactionDetailBloc> {
  const bloc = new TransactionDetailBloc(
    { txId: 'tx', transfer: given },
    {
      getNote: new GetNote(notes),
      saveNote: new SaveNote(notes),
      deleteNote: new DeleteNote(notes),
      getCachedTransfer: new GetCachedTransfer(new CachedTransferRepositoryImpl(cache, session)),
      sharedNotes: sharedNotesOff,
    },
  );
  bloc.add(new TransactionDetailStarted());
  await vi.waitFor(() => expect(bloc.state.status).toBe('ready'));
  return bloc;
}
async function change(
  bloc: TransactionDetailBloc,
  event: TransactionDetailNoteSaved | TransactionDetailNoteCleared,
): Promise<void> {
  bloc.add(event);
  // The handler runs up to its first await within add, so the saving state is there at once.
  // Without this check, the wait below could pass before the write had begun.
  expect(bloc.state).toMatchObject({ isSavingNote: true, failure: null });
  await vi.waitFor(() => expect(bloc.state.isSavingNote).toBe(false));
}

test('a page that was opened with the id alone shows what the wallet showed before, if it did', async () => {
  expect((await open(null)).state.transfer).toBeNull();
  // The first bloc found nothing; only the one opened after this finds the row.
  await cache.upsertTransfers('wallet', [transfer], 1);
  expect((await open(null)).state.transfer).toEqual(transfer);
});

test('an open page follows the confirmations, and keeps what only its row knew', async () => {
  // A sent transfer whose fee of 3 is known only to the row that was tapped.
  const paid = transfer.copyWith({ incoming: false, feeAtomic: 3n });
  const bloc = await open(paid);
  // The cached row has 4 confirmations and no fee. The page must end with 4 and still have its fee
  // of 3.
  await cache.upsertTransfers('wallet', [paid.copyWith({ confirmations: 4, feeAtomic: null })], 1);
  bloc.add(new TransactionDetailRefreshed());
  await vi.waitFor(() => expect(bloc.state.transfer).toEqual(paid.copyWith({ confirmations: 4 })));
});

test('a note is there the next time, until it is cleared or nothing is left of it', async () => {
  const bloc = await open(transfer);
  // Two ways to clear a note: the deletion, and the save of a blank one, which trims to nothing.
  for (const clearing of [
    new TransactionDetailNoteCleared(),
    new TransactionDetailNoteSaved({ note: ' ' }),
  ]) {
    // The spaces and the line break are gone from the state, and also from what a second bloc
    // reads.
    await change(bloc, new TransactionDetailNoteSaved({ note: ' for Ann\n' }));
    expect(bloc.state).toMatchObject({ note: 'for Ann', hasNote: true });
    expect((await open(transfer)).state.note).toBe('for Ann');
    await change(bloc, clearing);
    expect(bloc.state).toMatchObject({ note: null, hasNote: false });
    expect((await open(transfer)).state.note).toBeNull();
  }
});

test('a note that another device changed shows on the open page, but never in place of a newer one', async () => {
  const bloc = await open(transfer);
  // Written past the bloc, so that its count of note changes stays at 0, as with a change from
  // another device.
  await notes.saveNote(new SaveNoteParams({ txId: 'tx', note: 'from elsewhere' }));
  bloc.add(new TransactionDetailRefreshed());
  await vi.waitFor(() => expect(bloc.state.note).toBe('from elsewhere'));

  // A read that the test ends by hand, so that a save can overtake it.
  const read = Promise.withResolvers<Awaited<ReturnType<typeof notes.getNote>>>();
  // What the slow read will answer: the note from before the save.
  const old = await notes.getNote('tx');
  vi.spyOn(notes, 'getNote').mockReturnValueOnce(read.promise);
  bloc.add(new TransactionDetailRefreshed());
  // The refresh began at a count of 0. This save raises it to 1, so the late answer is dropped.
  await change(bloc, new TransactionDetailNoteSaved({ note: 'typed here' }));
  read.resolve(old);
  // Lets the waiting promise callbacks run, so that a wrong overwrite would show in the next line.
  await new Promise((resolve) => setTimeout(resolve));
  expect(bloc.state.note).toBe('typed here');
});

test('a note that could not be changed stays', async () => {
  const bloc = await open(transfer);
  await change(bloc, new TransactionDetailNoteSaved({ note: 'for Ann' }));
  // From here on each save fails without reaching the database.
  vi.spyOn(notes, 'saveNote').mockResolvedValue({ ok: false, failure: new CacheFailure('disk full') });
  await change(bloc, new TransactionDetailNoteSaved({ note: 'for Bob' }));
  // The new text was not stored, so the state keeps the earlier note beside the failure.
  expect(bloc.state).toMatchObject({ note: 'for Ann', failure: new CacheFailure('disk full') });
});
