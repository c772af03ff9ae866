/*
 * Runs startTimer on a faked clock with a wait longer than one setTimeout can hold, and cancels it
 * midway.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startTimer } from './start_timer';

const day = 24 * 60 * 60 * 1000;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a timer of sixty days fires after sixty days, once', () => {
  const action = vi.fn();
  startTimer(60 * day, action);
  vi.advanceTimersByTime(60 * day - 1);
  expect(action).not.toHaveBeenCalled();
  vi.advanceTimersByTime(60 * day);
  expect(action).toHaveBeenCalledOnce();
});

test('a long timer can still be cancelled after the first stretch', () => {
  const action = vi.fn();
  const cancel = startTimer(60 * day, action);
  // One setTimeout holds at most 2^31 - 1 ms, about 24.9 days, so by day 30 the cancel has to
  // clear the second one.
  vi.advanceTimersByTime(30 * day);
  cancel();
  vi.advanceTimersByTime(60 * day);
  expect(action).not.toHaveBeenCalled();
});
