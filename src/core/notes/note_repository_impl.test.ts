/*
 * Runs the repository together with the real data source on a fake database, so that both layers
 * and their SQL are covered at once. The session, the clock and the sharing of edits are plain
 * variables that `beforeEach` sets anew and the tests change midway. `shared` collects the edits
 * that were reported, which lets a test tell what was stored from what was passed on.
 */
import { beforeEach, expect, test } from 'vitest';
import { FakeDatabases } from '#/platform/databases/fake_databases';
import { AppDatabase } from '../database/app_database';
import { CacheFailure } from '../error/failures';
import type { NoteEdit } from '../shared_notes/shared_notes_sync_service';
import { NoteRepositoryImpl } from './note_repository_impl';
import { NotesLocalDataSource } from './notes_local_data_source';
import { SaveNoteParams } from './save_note_params';
import { TransactionNote } from './transaction_note';

let databases: FakeDatabases;
let notes: NotesLocalDataSource;
let session: { walletId: string | null };
let shared: NoteEdit[];
let now: number;
let repository: NoteRepositoryImpl;
beforeEach(() => {
  databases = new FakeDatabases();
  notes = new NotesLocalDataSource(new AppDatabase(databases, async () => '/databases/app.db'));
  session = { walletId: 'w' };
  shared = [];
  now = 1000;
  const recordLocalEdit = async (edit: NoteEdit) => void shared.push(edit);
  repository = new NoteRepositoryImpl({ notes, session, sharedNotes: { recordLocalEdit, timeOfEdit } });
});

/**
 * Reads `now` at each call, so a test moves the clock by assigning to it.
 */
const timeOfEdit = () => now;
const save = (note: string, walletId?: string) =>
  repository.saveNote(new SaveNoteParams({ txId: 'tx', note, walletId }));
const done = { ok: true, value: undefined };

test('a note is kept for its wallet and transaction until a blank one takes its place', async () => {
  expect(await save(' rent \n')).toEqual(done);
  now = 2000;
  await save('rent, May');
  const note = new TransactionNote({
    walletId: 'w',
    txId: 'tx',
    note: 'rent, May',
    updatedAt: new Date(2000),
  });
  expect(await repository.getNote('tx')).toEqual({ ok: true, value: note });
  session.walletId = null;
  expect(await repository.getNote('tx')).toEqual({ ok: true, value: null });
  // Stored under "primary" but never reported: the session's id is null, which doesn't equal
  // "primary". That is why `shared` has no entry for it below.
  await save('no wallet was open');
  expect(await notes.allRows()).toEqual([note, expect.objectContaining({ walletId: 'primary' })]);
  expect(await notes.allForWallet('w')).toEqual(new Map([['tx', 'rent, May']]));

  session.walletId = 'w';
  expect(await save(' \n')).toEqual(done);
  expect(await repository.deleteNote('tx')).toEqual(done);
  expect(await notes.allRowsForWallet('w')).toEqual([]);
  // Expected twice: saving a blank note and `deleteNote` report the same edit, and the second does
  // so although the row is already gone.
  const deletion = { txId: 'tx', note: '', deleted: true };
  expect(shared).toEqual([
    { txId: 'tx', note: 'rent', deleted: false },
    { txId: 'tx', note: 'rent, May', deleted: false },
    deletion,
    deletion,
  ]);
});

test.each(['', 'private'])('"%s" stays with its wallet when another opens meanwhile', async (note) => {
  const saving = save(note);
  // The switch comes after the call but before its write has ended. The note must stay with "w",
  // and its edit must not reach those who share "other".
  session.walletId = 'other';
  expect(await saving).toEqual(done);
  await save(note, 'w');
  expect(shared).toEqual([]);
  expect([...(await notes.allForWallet('w')).values()]).toEqual(note ? [note] : []);
  expect(await notes.allForWallet('other')).toEqual(new Map());
});

test('a note is saved once it is certain that those who share the wallet get it', async () => {
  const queued = Promise.withResolvers<void>();
  const sharedNotes = { recordLocalEdit: () => queued.promise, timeOfEdit };
  repository = new NoteRepositoryImpl({ notes, session, sharedNotes });
  let isSaved = false;
  const saving = save('rent').then(() => {
    isSaved = true;
  });
  // The row is there while the save is still pending, because the report to the others hasn't
  // ended. Polling is needed since `saving` can't be awaited yet.
  await expect.poll(() => notes.allForWallet('w')).toEqual(new Map([['tx', 'rent']]));
  expect(isSaved).toBe(false);
  queued.resolve();
  await saving;
});

test('without a database nobody is told that a note was saved, and searches go on', async () => {
  databases.openError = new Error('disk');
  // The data source and the repository both name the operation, yet the message must hold it only
  // once.
  const failed = (message: string) => ({
    ok: false,
    failure: new CacheFailure(`${message}: Error: disk`),
  });
  expect(await save('rent')).toEqual(failed('Failed to save note'));
  expect(await save('')).toEqual(failed('Failed to delete note'));
  expect(await repository.getNote('tx')).toEqual(failed('Failed to read note'));
  expect(shared).toEqual([]);
  // Reads for one wallet fall back to nothing, while `allRows` has to reject.
  expect(await notes.allForWallet('w')).toEqual(new Map());
  expect(await notes.allRowsForWallet('w')).toEqual([]);
  await expect(notes.allRows()).rejects.toThrow('Failed to read notes: Error: disk');
});
