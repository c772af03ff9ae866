// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deviceToken } from '#/platform/device';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { sl } from '#/toolkit/locator';
import { SensitiveScreen } from './sensitive_screen';

const channel = 'doz.iredarezavovi.ziv/sensitive_capture';
const failed = 'Something went wrong. Please try again.';
const exposed = 'Stop screen recording or sharing to view recovery material.';

let device: FakeDevice;
/** Rises through all tests, as it does while the app runs. */
let revision = 0;
/**
 * The fake channel reads this at each call, so a test can swap the answer after the screen has
 * mounted.
 */
let acquire: () => unknown;

const report = (captured = false, isProtected = true) => {
  // A report that a test keeps in a variable becomes outdated as soon as another one is made.
  revision += 1;
  return { protected: isProtected, captured, revision };
};
const changeCapture = (value: unknown) =>
  act(async () => device.channels.call(channel, 'captureChanged', value));
const moveTo = (state: 'resumed' | 'inactive' | 'paused') => act(async () => device.lifecycle.moveTo(state));
const calls = (method: string) => device.channels.calls.filter((call) => call.method === method);

/** "shown", or what stands in place of the content. */
function seen(): string | null {
  const content = screen.getByText('zoo zoo');
  const notice = screen.queryByRole('alert') ?? screen.queryByRole('progressbar');
  // Checked at each look, whatever the test is after: the content is inert exactly when a notice
  // stands over it.
  expect(content.closest('[inert]') !== null).toBe(notice !== null);
  // The progress circle has no text, so its empty `textContent` falls back to 'progress'; an alert
  // gives its message.
  return notice ? notice.textContent || 'progress' : 'shown';
}

async function show() {
  return act(async () =>
    render(
      <SensitiveScreen>
        <p>zoo zoo</p>
      </SensitiveScreen>,
    ),
  );
}

beforeEach(() => {
  device = createFakeDevice();
  sl.registerSingleton(deviceToken, device);
  acquire = () => report();
  device.channels.methods.set(channel, { acquire: () => acquire(), release: () => null });
});

afterEach(async () => {
  cleanup();
  // The device stays registered for one more microtask, so that work put off by the unmount still
  // finds it.
  await Promise.resolve();
  sl.reset();
  vi.useRealTimers();
});

test('the content hides while the screen is recorded, whatever older reports say', async () => {
  await show();
  expect(seen()).toBe('shown');
  // Its revision is one below that of the capture report made next, so it comes too late to lift
  // the notice.
  const old = report();
  await changeCapture(report(true));
  expect(seen()).toBe(exposed);
  // The last of these has the newest revision of all, but its `captured` isn't a boolean.
  for (const invalid of [old, null, { captured: false, protected: true }, { ...report(), captured: 'no' }]) {
    await changeCapture(invalid);
    expect(seen()).toBe(exposed);
  }
  await changeCapture(report());
  expect(seen()).toBe('shown');
  // Repeats the revision of the report just accepted and lacks `protected`; the content must hide
  // although `captured` is false.
  await changeCapture({ captured: false, revision });
  expect(seen()).toBe(exposed);
});

test('an answer older than the newest report protects, but does not say whether the screen is recorded', async () => {
  await show();
  const old = report();
  await changeCapture(report(true));
  acquire = () => old;
  // Leaving the front and coming back makes the screen ask again, and this time it gets the old
  // answer.
  await moveTo('inactive');
  await moveTo('resumed');
  expect(seen()).toBe(exposed);
  await changeCapture(report());
  expect(seen()).toBe('shown');
});

test.each<[string, () => unknown]>([
  ['no protection', () => report(false, false)],
  ['no revision', () => ({ protected: true, captured: false })],
  ['an error', () => Promise.reject(new Error('no window'))],
])('%s keeps the content hidden until a retry succeeds', async (_, answer) => {
  acquire = answer;
  await show();
  expect(seen()).toBe(failed);
  acquire = () => report();
  await act(async () => screen.getByText('Retry').click());
  expect(seen()).toBe('shown');
});

test('a device that does not answer within two seconds has failed', async () => {
  // Has to come before the screen mounts, or its time limit would run on the real clock.
  vi.useFakeTimers();
  acquire = () => new Promise(() => {});
  await show();
  // After 1,999 ms it still waits; one more makes the full 2,000.
  await act(() => vi.advanceTimersByTimeAsync(1_999));
  expect(seen()).toBe('progress');
  await act(() => vi.advanceTimersByTimeAsync(1));
  expect(seen()).toBe(failed);
});

test('an answer that comes after the app left the front shows nothing', async () => {
  // The first entry belongs to the mount, the second to the return to the front. The first arrives
  // while the app is paused and must not count, not even after the return.
  const answers: Array<(value: unknown) => void> = [];
  acquire = () => new Promise((resolve) => answers.push(resolve));
  await show();
  await moveTo('paused');
  await act(async () => answers[0]?.(report()));
  expect(seen()).toBe('progress');
  await moveTo('resumed');
  expect(seen()).toBe('progress');
  await act(async () => answers[1]?.(report()));
  expect(seen()).toBe('shown');
  await moveTo('inactive');
  expect(seen()).toBe('progress');
});

test('each screen holds the protection for itself and gives it back', async () => {
  const first = await show();
  first.unmount();
  await show();
  await Promise.resolve();
  // The value sent with `acquire` tells the holders apart: the two differ, and the single release
  // carries that of the unmounted screen.
  const [one, two] = calls('acquire').map(({ value }) => value);
  expect(one).not.toEqual(two);
  expect(calls('release').map(({ value }) => value)).toEqual([one]);
});
