/*
 * Drives the monitor with a fake source of network kinds on fake timers, and records in `told`
 * what a listener reads at each notification. The setup starts the monitor and lets its first
 * reading finish, so a test begins online with nothing told. From there the tests step the clock
 * around the two-second debounce and the shortest wait of a retry by the user. Two of them build a
 * monitor of their own, because they are about polling and about the very first reading.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ConnectivityKind } from '#/platform/connectivity/connectivity';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { HostConnectivity } from '#/platform/connectivity/host_connectivity';
import { delay } from '#/toolkit/timers';
import { AppLogger } from '../utils/logger';
import { ConnectivityMonitor } from './connectivity_monitor';

let connectivity: FakeConnectivity;
let monitor: ConnectivityMonitor;
let told: boolean[];

beforeEach(async () => {
  vi.useFakeTimers();
  connectivity = new FakeConnectivity();
  monitor = new ConnectivityMonitor(connectivity);
  told = [];
  monitor.addListener(() => told.push(monitor.isOffline));
  // Reading `isOffline` is what starts the monitor, so the listener has to be there before and the
  // fake source is watched from here on.
  expect(monitor.isOffline).toBe(false);
  // Lets the promises of the first reading settle. Otherwise it would be applied in the middle of
  // a test and cancel a pending debounce.
  await vi.advanceTimersByTimeAsync(0);
});

afterEach(() => {
  vi.useRealTimers();
  AppLogger.init();
});

test('a loss of the network is told after two seconds, its return at once', () => {
  connectivity.change('none');
  vi.advanceTimersByTime(1_999);
  // One millisecond before the debounce ends, so the pending timer is cancelled and the 5,000 ms
  // that follow find nothing to tell.
  connectivity.change('wifi');
  vi.advanceTimersByTime(5_000);
  expect(told).toEqual([]);

  // An empty list of kinds counts as offline too, and "none" next to another kind, as below,
  // counts as online.
  connectivity.change();
  vi.advanceTimersByTime(2_000);
  expect(told).toEqual([true]);
  connectivity.change('none', 'vpn');
  expect(told).toEqual([true, false]);
});

test('a device that tells nothing by itself is asked often enough for a short loss to stay short', async () => {
  let kinds: ConnectivityKind[] = ['wifi'];
  const asked = new ConnectivityMonitor(new HostConnectivity({ check: () => delay(5).then(() => kinds) }));
  asked.addListener(() => told.push(asked.isOffline));
  expect(asked.isOffline).toBe(false);
  // The loss lasts from 3,500 to 4,500 ms. It stays untold only if a later check sees the network
  // again before the two seconds since the first bad one are over.
  await vi.advanceTimersByTimeAsync(3_500);
  kinds = ['none'];
  await vi.advanceTimersByTimeAsync(1_000);
  kinds = ['wifi'];
  await vi.advanceTimersByTimeAsync(5_000);
  expect(told).toEqual([]);

  kinds = ['none'];
  // A recheck skips the debounce: its answer comes after the 5 ms that `check` takes, and the loss
  // is told right then.
  void asked.recheck();
  await vi.advanceTimersByTimeAsync(5);
  kinds = ['wifi'];
  await vi.advanceTimersByTimeAsync(5_000);
  expect(told).toEqual([true, false]);
});

test('a device that starts offline says so without the wait', async () => {
  connectivity.change('none');
  const late = new ConnectivityMonitor(connectivity);
  // The getter can only start the first reading, which is asynchronous, so the first answer is
  // still the initial `false`.
  expect(late.isOffline).toBe(false);
  await vi.advanceTimersByTimeAsync(0);
  expect(late.isOffline).toBe(true);
});

test.each([
  { kind: 'none', answersAfter: 1_800, answer: false },
  { kind: 'wifi', answersAfter: 0, answer: true },
] as const)('a retry with "$kind" answers $answer after $answersAfter ms', async (example) => {
  connectivity.change(example.kind);
  const answered = vi.fn();
  void monitor.recheckForUser().then(answered);
  // Stops 1 ms short of the expected moment: at 1,799 of 1,800 ms nothing may have been answered,
  // while the online case has already answered at 0 ms.
  await vi.advanceTimersByTimeAsync(Math.max(0, example.answersAfter - 1));
  expect(answered).toHaveBeenCalledTimes(example.answersAfter ? 0 : 1);
  await vi.advanceTimersByTimeAsync(1);
  expect(answered).toHaveBeenCalledExactlyOnceWith(example.answer);
});

test('a reading that fails changes nothing', async () => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  connectivity.failure = new Error('no answer');
  // The answer is the last known state, which is still online from the setup, and not a verdict on
  // the failed reading.
  expect(await monitor.recheck()).toBe(true);
  connectivity.failStream(new Error('gone'));
  expect(lines).toEqual([
    'ConnectivityMonitor: could not read connectivity: Error: no answer',
    'ConnectivityMonitor: connectivity stream failed: Error: gone',
  ]);
  expect(told).toEqual([]);
});
