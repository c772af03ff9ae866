/*
 * Times `awaitPendingAutoPick` on a fake clock with a pick that never settles, so only the limit
 * it works out can end the wait.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { awaitPendingAutoPick } from './await_pending_auto_pick';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// 400 ms already run leave 500 − 400 = 100. After 2,000 ms the remainder is negative and no timer
// starts, while a scan ignores the time already spent.
test.each([
  ['has just begun', 0, false, 500],
  ['ran while the PIN was typed', 400, false, 100],
  ['has had its time', 2_000, false, 0],
  ['decides about a long scan', 2_000, true, 7_000],
])('a pick that %s is waited for', async (_, pendingAutoPickMs, restoreScan, waitMs) => {
  const start = Date.now();
  const waiting = awaitPendingAutoPick(
    { pendingAutoPick: Promise.withResolvers<void>().promise, pendingAutoPickMs },
    { restoreScan },
  );
  await vi.runAllTimersAsync();
  await waiting;
  expect(Date.now() - start).toBe(waitMs);
});
