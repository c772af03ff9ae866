// @vitest-environment happy-dom

import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { AuthFailure } from '#/core/error/failures';
import { fail, ok } from '#/core/error/result';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { tap } from '#/toolkit/navigation/testing/tap';
import { SharedNotesSettingsBloc } from './shared_notes_settings_bloc';
import { SharedNotesLoadRequested } from './shared_notes_settings_event';
import { SharedNotesSettingsView } from './shared_notes_settings_view';

let bloc: SharedNotesSettingsBloc;
let router: Router;

// Biometrics are available, but the check refuses whatever it is given. Turning the switch on
// therefore falls through to the PIN page, and a PIN is refused there as well.
beforeEach(async () => {
  bloc = new SharedNotesSettingsBloc({
    sharedNotes: {
      isEnabled: () => false,
      author: () => 'Ann',
      setAuthor: async () => {},
      enable: async () => 'ok',
      disable: async () => {},
    },
    session: { walletId: 'zano_1' },
    checkOptions: { call: async () => ok(true) },
    reauthenticate: { call: async () => fail(new AuthFailure('refused')) },
  });
  // The empty page at '/' lies below, so a pop that wasn't held back would leave the notes.
  router = showPages({ '/': () => null, '/notes': () => <SharedNotesSettingsView bloc={bloc} /> });
  await act(async () => void router.push('/notes'));
  await act(async () => bloc.add(new SharedNotesLoadRequested()));
});
afterEach(() => {
  cleanup();
  bloc.close();
});

const name = () => screen.getByTestId<HTMLInputElement>('shared_notes_name_field');

// For 'Ann ' the field keeps the space while the author is 'Ann'. For ' Ann B' the text without
// its trailing spaces still differs from the author 'Ann B', so the author is shown in its place.
// Two spaces leave no author and an empty field.
test('what is typed stays, but for what no name can have', () => {
  const shown = ['Ann ', 'Ann B', ' Ann B', '  '].map((value) => {
    fireEvent.change(name(), { target: { value } });
    return [name().value, bloc.state.author];
  });
  expect(shown).toEqual([
    ['Ann ', 'Ann'],
    ['Ann B', 'Ann B'],
    ['Ann B', 'Ann B'],
    ['', ''],
  ]);
});

test('a refused PIN is explained, and a way back leads to the settings', async () => {
  // This one tap runs the biometric attempt, has it refused and arrives at the PIN page.
  await tap('shared_notes_toggle');
  expect(screen.getAllByText('Enter your PIN to turn on shared notes.')).not.toEqual([]);
  for (const digit of '111111') {
    await tap(`pin_key_${digit}`);
  }
  expect(screen.getAllByText('Incorrect PIN')).not.toEqual([]);
  // The PIN page is no route of its own. The pop is caught and cancels the request, which brings
  // back the form with the name still in it.
  await act(async () => void router.maybePop());
  expect(name().value).toBe('Ann');
  expect(screen.getByTestId('shared_notes_toggle').getAttribute('aria-checked')).toBe('false');
  expect(document.activeElement).toBe(screen.getByTestId('shared_notes_toggle'));
});
