// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CacheFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { sharedNotesOff } from '#/core/shared_notes/testing/shared_notes_off';
import { deviceToken } from '#/platform/device';
import { createFakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { SnackBars, snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { TransactionDetailBloc } from './transaction_detail_bloc';
import { TransactionDetailNoteSaved } from './transaction_detail_event';
import { TransactionNoteCard } from './transaction_note_card';

/**
 * The promise of the latest save or delete. The tests settle it by hand, which holds the card in
 * its saving state for as long as they need.
 */
let writing: PromiseWithResolvers<Result<void>>;
let bloc: TransactionDetailBloc;
let snackBars: SnackBars;
let router: Router;
beforeEach(() => {
  sl.registerSingleton(deviceToken, createFakeDevice());
  snackBars = new SnackBars();
  sl.registerSingleton(snackBarsToken, snackBars);
  // Each call replaces `writing`. A test that settles it right after a click relies on the bloc
  // having called this by then; otherwise it would hit the previous promise, which is settled
  // already.
  const write = () => {
    writing = Promise.withResolvers();
    return writing.promise;
  };
  bloc = new TransactionDetailBloc(
    { txId: 'tx', transfer: null },
    {
      getNote: { call: async () => ok(null) },
      saveNote: { call: write },
      deleteNote: { call: write },
      getCachedTransfer: { call: async () => ok(null) },
      sharedNotes: sharedNotesOff,
    },
  );
  // An empty page lies below the card's, so that the way back has somewhere to lead.
  router = showPages({ '/': () => null, '/tx': () => <TransactionNoteCard bloc={bloc} /> });
  act(() => void router.push('/tx'));
});
afterEach(() => {
  cleanup();
  sl.reset();
});

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
const field = () => screen.getByRole<HTMLTextAreaElement>('textbox');
/**
 * Leaves the write pending; whoever calls this settles `writing` afterwards.
 */
async function write(note: string): Promise<void> {
  fireEvent.click(button('Add note'));
  fireEvent.change(field(), { target: { value: note } });
  fireEvent.click(button('Save'));
}

test('a failed save keeps what was typed and says so; the next one closes the editor', async () => {
  await write('for Ann');
  // While the write is pending, neither the text nor the editor can be given up.
  expect([field().disabled, button('Cancel').disabled]).toEqual([true, true]);
  writing.resolve(fail(new CacheFailure('disk full')));
  await vi.waitFor(() => expect(snackBars.current?.message).toBe("Couldn't save your note"));
  expect([field().value, field().disabled]).toEqual(['for Ann', false]);

  fireEvent.click(button('Save'));
  writing.resolve(ok());
  await vi.waitFor(() => expect(button('Edit').disabled).toBe(false));
  expect(screen.getByText('for Ann')).toBeTruthy();
  // The editor that had the focus is gone, so the button that came in its place must have taken
  // it.
  expect(document.activeElement).toBe(button('Edit'));

  fireEvent.click(button('Delete'));
  expect([button('Edit').disabled, button('Delete').disabled]).toEqual([true, true]);
  writing.resolve(ok());
  await screen.findByText('No note yet');
  expect(document.activeElement).toBe(button('Add note'));
});

// Undo survives a failed attempt, and a newer deletion replaces an older one.
test('the last note that was deleted can be brought back, also after that has failed', async () => {
  const writeAndDelete = async (note: string) => {
    await write(note);
    writing.resolve(ok());
    await vi.waitFor(() => expect(button('Delete').disabled).toBe(false));
    fireEvent.click(button('Delete'));
    writing.resolve(ok());
    await screen.findByText('No note yet');
  };
  // Two notes are written and deleted so that the end can tell them apart: 'for Bob' has to come
  // back, not 'for Ann'.
  await writeAndDelete('for Ann');
  await writeAndDelete('for Bob');
  fireEvent.click(button('Undo'));
  expect(button('Add note').disabled).toBe(true); // What is written there would go with the end of this.
  // The failure must leave the deleted note where it is, or the second Undo would not be there to
  // click.
  writing.resolve(fail(new CacheFailure('disk full')));
  await vi.waitFor(() => expect(snackBars.current?.message).toBe("Couldn't save your note"));
  fireEvent.click(button('Undo'));
  writing.resolve(ok());
  await screen.findByText('for Bob');
  expect(document.activeElement).toBe(button('Edit'));
});

test('the end of a save that began elsewhere leaves the editor alone', async () => {
  // Goes straight to the bloc and not through the card, which therefore awaits no result of its
  // own.
  bloc.add(new TransactionDetailNoteSaved({ note: 'from elsewhere' }));
  fireEvent.click(button('Add note'));
  writing.resolve(fail(new CacheFailure('disk full')));
  await vi.waitFor(() => expect(bloc.state.isSavingNote).toBe(false));
  // Looking up the field throws once the editor is closed, so this also proves that the editor is
  // still open.
  await vi.waitFor(() => expect(field().disabled).toBe(false));
  expect(snackBars.current).toBeNull();
});

test('Escape ends the editing alone, and the page stays', () => {
  fireEvent.click(button('Add note'));
  // fireEvent gives false when a handler has called preventDefault.
  expect(fireEvent.keyDown(field(), { key: 'Escape' })).toBe(false); // It has been used.
  // Nothing was typed, so a single Escape closes the editor.
  expect(document.activeElement).toBe(button('Add note'));
});

test('Escape or the way back of the phone ends the writing first, and loses no note', () => {
  fireEvent.click(button('Add note'));
  fireEvent.change(field(), { target: { value: 'for Ann' } });
  fireEvent.keyDown(field(), { key: 'Escape' });
  // With text in the field the first Escape only takes the focus away. The editor and its text
  // stay.
  expect([document.activeElement, field().value]).toEqual([document.body, 'for Ann']);
  // The focus goes back into the field, so that the first way back has some writing to end.
  act(() => field().focus());
  act(() => void router.maybePop());
  expect([router.location.value?.path, field().value]).toEqual(['/tx', 'for Ann']);
  // The field has lost the focus by now, so this one leaves the page.
  act(() => void router.maybePop());
  expect(router.location.value?.path).toBe('/');
});
