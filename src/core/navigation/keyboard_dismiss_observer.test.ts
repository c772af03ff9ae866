// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { Router } from '#/toolkit/navigation/router';
import { keyboardDismissObserver } from './keyboard_dismiss_observer';

// `void` drops the promise of `push`: the observer has already blurred the field when the call
// returns, so the focus is on the body in the very next statement.
test('the field loses the keyboard at once on the way forward, and after the next frame on the way back', async () => {
  const router = new Router({
    routes: ['/', '/send'].map((path) => ({ path, name: path, build: () => null })),
    buildError: () => null,
    observers: [keyboardDismissObserver],
  });
  router.go('/');
  document.body.innerHTML = '<input>';
  const field = document.querySelector('input');

  field?.focus();
  void router.push('/send');
  expect(document.activeElement).toBe(document.body);

  field?.focus();
  router.pop();
  // On a pop the observer waits for an animation frame and then a timer, so the field still has
  // the focus here; `waitFor` polls until both have run.
  expect(document.activeElement).toBe(field);
  await vi.waitFor(() => expect(document.activeElement).toBe(document.body));
});
