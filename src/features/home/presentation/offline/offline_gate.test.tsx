// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConnectivityMonitor, connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { OfflineGate } from './offline_gate';

/** A page on which a system back leads from one step to the step before. */
function Steps() {
  // Starts at the third step, so two backs are used up by the page before it lets itself be
  // popped.
  const [step, setStep] = useState(3);
  usePopScope(step === 1, () => setStep(step - 1));
  return null;
}

let connectivity: FakeConnectivity;
let router: Router;
/**
 * Runs the timers and the promises between them inside act, so that React has rendered by the time
 * it resolves.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
/**
 * Matches both labels of the button, so null means that the offline view is not there, whether or
 * not a check is running.
 */
const retry = () => screen.queryByRole<HTMLButtonElement>('button', { name: /Try again|Checking…/ });
const back = () => screen.queryByRole('button', { name: 'Back' });

beforeEach(async () => {
  vi.useFakeTimers();
  connectivity = new FakeConnectivity();
  // Comes after the fake timers, so that the monitor's delays run on them, and before the pages
  // are shown.
  sl.registerSingleton(connectivityMonitorToken, new ConnectivityMonitor(connectivity));
  const gated = (overTabBar: boolean) => (
    <OfflineGate overTabBar={overTabBar}>
      <input aria-label="Amount" />
      <button type="button">Max</button>
    </OfflineGate>
  );
  const stepwise = () => (
    <OfflineGate>
      <Steps />
    </OfflineGate>
  );
  router = showPages({
    '/': () => null,
    '/send': () => gated(false),
    '/browser': () => gated(true),
    '/stake': stepwise,
  });
});
afterEach(async () => {
  await pass(1_000); // Until nothing covers the screen.
  // Unmounted before the locator is emptied and the real timers return, so that the tree doesn't
  // outlive what it uses.
  cleanup();
  sl.reset();
  vi.useRealTimers();
});

test('a page is covered while the device is offline, and keeps what was typed', async () => {
  act(() => void router.push('/send'));
  await pass(0);
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Amount' });
  fireEvent.change(field, { target: { value: '12.5' } });
  act(() => field.focus());

  connectivity.change('none');
  // The page is covered 2 s after the connection goes: not yet at 1.9 s, but 100 ms later. A
  // shorter gap covers nothing.
  await pass(1_900);
  expect(retry()).toBeNull();
  await pass(100);
  expect(retry()).not.toBeNull();
  // The covered page stays mounted but is inert, so the focus can't remain in the field and moves
  // to the title of the cover.
  expect(field.closest('[inert]')).not.toBeNull();
  expect(document.activeElement).toBe(screen.getByRole('heading', { name: 'No internet connection' }));

  connectivity.change('wifi');
  await pass(0);
  expect(retry()).toBeNull();
  expect(field.closest('[inert]')).toBeNull();
  // The same element and not just an equal one: the page was never mounted anew, which is why the
  // typed text is still there.
  expect(screen.getByRole('textbox', { name: 'Amount' })).toBe(field);
  expect(field.value).toBe('12.5');
  // The keyboard of a phone would open.
  expect(document.activeElement).not.toBe(field);
});

test('taps that go on when the page comes back press nothing there, and those on another page do', async () => {
  const isCovered = () => document.querySelector('[data-covers=screen]') !== null;
  act(() => void router.push('/send'));
  await pass(1_000);
  // The rounds build on each other: /send is pushed once before them, and in the second round
  // another page is put on top of it.
  for (const isInSight of [true, false]) {
    connectivity.change('none');
    await pass(2_000);
    if (!isInSight) {
      act(() => void router.push('/'));
      await pass(1_000);
    }
    // Being offline doesn't cover the screen against taps; that begins only when the connection
    // returns.
    expect(isCovered()).toBe(false);
    connectivity.change('wifi');
    await pass(0);
    // Under another page the gate is inert, so its return must not swallow the taps meant for the
    // page on top.
    expect(isCovered()).toBe(isInSight);
    await pass(1_000);
    expect(isCovered()).toBe(false);
  }
});

test('"Try again" asks the device once and long enough to be seen', async () => {
  const check = vi.spyOn(connectivity, 'check');
  act(() => void router.push('/send'));
  await pass(0);
  connectivity.change('none');
  await pass(2_000);
  // Forgets the checks made so far, so that the count at the end is that of the two taps alone.
  check.mockClear();

  fireEvent.click(retry() as Element);
  // The first click has already disabled the button, so this one has no effect.
  fireEvent.click(retry() as Element);
  expect([retry()?.textContent, retry()?.disabled]).toEqual(['Checking…', true]);
  // The check is still shown after 1.7 s and over at 1.8 s, long enough for an eye to catch it.
  await pass(1_700);
  expect(retry()?.disabled).toBe(true);
  await pass(100);
  expect([retry()?.textContent, retry()?.disabled]).toEqual(['Try again', false]);
  expect(check).toHaveBeenCalledTimes(1);
});

test('there is a way back, unless it is a main page or the only one', async () => {
  connectivity.change('none');
  // go leaves /send as the only page, so there is nothing to pop and no back button.
  act(() => router.go('/send'));
  await pass(2_000);
  expect([retry() !== null, back()]).toEqual([true, null]);

  act(() => router.go('/'));
  // This page could be popped, since / lies below it, but a page over the tab bar gets no back
  // button all the same.
  act(() => void router.push('/browser'));
  await pass(1_000);
  expect([retry() !== null, back()]).toEqual([true, null]);

  act(() => router.go('/'));
  act(() => void router.push('/send'));
  await pass(1_000);
  fireEvent.click(back() as Element);
  await pass(1_000);
  expect(retry()).toBeNull();
});

test('one tap leads away from a page whose steps nobody sees', async () => {
  act(() => void router.push('/stake'));
  await pass(0);
  connectivity.change('none');
  await pass(2_000);
  // One tap has to pop three times: from step 3 to 2, from 2 to 1, and then the page itself. The
  // gate tries up to five times and stops as soon as its route is no longer on top.
  fireEvent.click(back() as Element);
  await pass(100);
  expect(router.location.value?.path).toBe('/');
});
