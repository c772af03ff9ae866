// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { showAppConfirm } from './show_app_confirm';
import { showDeleteWalletConfirm } from './show_delete_wallet_confirm';

afterEach(cleanup);

/**
 * Opens a question over an empty page and returns at once with the router and a getter for the
 * answer. The getter is needed because the answer changes after this function has returned; a
 * plain value would stay null.
 */
async function ask(show: (router: Router) => Promise<boolean>) {
  const router = showPages({ '/': () => null });
  // Null means still open, which keeps a pending question apart from one answered with false.
  let answer: boolean | null = null;
  await act(async () => {
    // Not awaited, since the promise settles only when the question closes and the test would hang
    // here.
    void show(router).then((value) => {
      answer = value;
    });
  });
  return { router, answer: () => answer };
}

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
const question = { message: 'Go on?', cancelLabel: 'No', confirmLabel: 'Yes' };

// Each way of leaving must settle the promise. The last three close the route without a choice,
// and showAppConfirm turns the resulting null into false.
test.each([
  { way: 'the confirm button', close: () => button('Yes').click(), expected: true },
  { way: 'the cancel button', close: () => button('No').click(), expected: false },
  { way: 'a tap outside', close: () => button('Dismiss').click(), expected: false },
  { way: 'system back', close: (router: Router) => router.maybePop(), expected: false },
  { way: 'the app lock', close: (router: Router) => router.go('/'), expected: false },
])('a question closed by $way is answered with $expected', async ({ close, expected }) => {
  const { router, answer } = await ask((router) => showAppConfirm(router, question));
  expect(answer()).toBeNull();
  // The async act lets the pending promise callbacks run, so the answer is set before the next
  // line reads it.
  await act(async () => void close(router));
  expect(answer()).toBe(expected);
});

// Covers all four combinations of the two flags. With cancelPreferred alone the accent moves to
// cancel and confirm falls back to neutral; with both, confirm stays destructive.
test.each([
  { options: {}, cancel: 'neutral', confirm: 'preferred' },
  { options: { cancelPreferred: true }, cancel: 'preferred', confirm: 'neutral' },
  { options: { destructive: true }, cancel: 'neutral', confirm: 'destructive' },
  { options: { destructive: true, cancelPreferred: true }, cancel: 'preferred', confirm: 'destructive' },
])('$options gives the looks $cancel and $confirm', async ({ options, cancel, confirm }) => {
  await ask((router) => showAppConfirm(router, { ...question, ...options }));
  expect([button('No').dataset.style, button('Yes').dataset.style]).toEqual([cancel, confirm]);
  // The Dismiss button is the barrier that takes a tap outside. It must be missing exactly in the
  // rows that have the destructive key.
  expect(screen.queryByRole('button', { name: 'Dismiss' }) === null).toBe('destructive' in options);
});

test('a wallet is deleted only after its word was typed exactly', async () => {
  const { answer } = await ask((router) =>
    showDeleteWalletConfirm(router, { name: 'Savings', decoyCount: 0, recovering: false }),
  );
  // The focus begins in the field, below the warning.
  expect(screen.getByRole('dialog').getAttribute('aria-description')).toMatch(/Savings.*unrecoverable/);
  const field = screen.getByPlaceholderText('delete');
  // Enter takes the path past the button: it must do nothing as long as the word is wrong, even
  // though the field itself isn't disabled.
  const submit = async (value: string) => {
    fireEvent.change(field, { target: { value } });
    await act(async () => void fireEvent.keyDown(field, { key: 'Enter' }));
  };
  // Near misses: nothing typed, another case, a trailing space and a longer word. A comparison
  // that trims, ignores case or checks only the beginning would fail here.
  for (const word of ['', 'Delete', 'delete ', 'deleted']) {
    await submit(word);
    // The word is part of both objects so that a failure shows which one got through.
    expect({ word, disabled: button('Delete').disabled, answer: answer() }).toEqual({
      word,
      disabled: true,
      answer: null,
    });
  }
  await submit('delete');
  expect(answer()).toBe(true);
});
