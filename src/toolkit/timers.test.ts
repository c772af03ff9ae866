/*
 * Drives the timer helpers on a faked clock. The cases sit at the edges: a wait that needs several
 * timeouts in a row, a cancel from inside the callback, and work that settles before, after or
 * never within its limit.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startPeriodicTimer, startTimer, withTimeLimit } from './timers';

const day = 24 * 60 * 60 * 1000;

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

test('a timer of sixty days fires after sixty days, once', () => {
  const action = vi.fn();
  startTimer(60 * day, action);
  // 60 days are 5,184,000,000 ms: two stretches of 2,147,483,647 and a last one of 889,032,706.
  vi.advanceTimersByTime(60 * day - 1);
  expect(action).not.toHaveBeenCalled();
  vi.advanceTimersByTime(60 * day);
  expect(action).toHaveBeenCalledOnce();
});

test('a long timer can still be cancelled after the first stretch', () => {
  const action = vi.fn();
  const cancel = startTimer(60 * day, action);
  vi.advanceTimersByTime(30 * day);
  cancel();
  vi.advanceTimersByTime(60 * day);
  expect(action).not.toHaveBeenCalled();
});

test('a periodic timer can be cancelled from its own call', () => {
  let calls = 0;
  const cancel = startPeriodicTimer(15_000, () => {
    calls += 1;
    if (calls === 3) {
      // The next period has already been started when this callback runs, so the cancel stops that
      // one.
      cancel();
    }
  });
  // One millisecond before the third call, which is due at 45,000.
  vi.advanceTimersByTime(44_999);
  expect(calls).toBe(2);
  vi.advanceTimersByTime(60_000);
  expect(calls).toBe(3);
});

test('a time limit lets the first outcome count and leaves no timer behind', async () => {
  await expect(withTimeLimit(Promise.resolve('in time'), 1000, () => 'late')).resolves.toBe('in time');
  expect(vi.getTimerCount()).toBe(0);

  const work = Promise.withResolvers<string>();
  const limited = withTimeLimit(work.promise, 1000, () => 'late');
  vi.advanceTimersByTime(1000);
  // The promise is already settled with 'late', so this rejection changes nothing, and it counts
  // as handled.
  work.reject(new Error('after the limit'));
  await expect(limited).resolves.toBe('late');

  // This work never settles; only what the timeout callback throws can end the wait.
  const failing = withTimeLimit(new Promise(() => {}), 1000, () => {
    throw new Error('timed out');
  });
  vi.advanceTimersByTime(1000);
  await expect(failing).rejects.toThrow('timed out');
});
