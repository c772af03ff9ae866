import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { deferred } from './deferred';
import { startPeriodicTimer, withTimeLimit } from './timers';

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

test('a periodic timer can be cancelled from its own call', () => {
  let calls = 0;
  const cancel = startPeriodicTimer(15_000, () => {
    calls += 1;
    if (calls === 3) {
      cancel();
    }
  });
  vi.advanceTimersByTime(44_999);
  expect(calls).toBe(2);
  vi.advanceTimersByTime(60_000);
  expect(calls).toBe(3);
});

test('a time limit lets the first outcome count and leaves no timer behind', async () => {
  await expect(withTimeLimit(Promise.resolve('in time'), 1000, () => 'late')).resolves.toBe('in time');
  expect(vi.getTimerCount()).toBe(0);

  const work = deferred<string>();
  const limited = withTimeLimit(work.promise, 1000, () => 'late');
  vi.advanceTimersByTime(1000);
  work.reject(new Error('after the limit'));
  await expect(limited).resolves.toBe('late');

  const failing = withTimeLimit(new Promise(() => {}), 1000, () => {
    throw new Error('timed out');
  });
  vi.advanceTimersByTime(1000);
  await expect(failing).rejects.toThrow('timed out');
});
