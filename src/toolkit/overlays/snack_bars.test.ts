import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SnackBars } from './snack_bars';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('each one shows for 4 seconds, the next one waits', () => {
  const bars = new SnackBars();
  bars.show('first');
  bars.show('second');
  vi.advanceTimersByTime(3999);
  expect([bars.current?.message, bars.isLeaving]).toEqual(['first', false]);
  vi.advanceTimersByTime(1);
  expect([bars.current?.message, bars.isLeaving]).toEqual(['first', true]);
  vi.advanceTimersByTime(200);
  expect(bars.current?.message).toBe('second');
  vi.advanceTimersByTime(4200);
  expect(bars.current).toBeNull();
});

test('one that is hidden early gives way, and its old timer leaves the next one alone', () => {
  const bars = new SnackBars();
  bars.show('old');
  vi.advanceTimersByTime(3000);
  bars.hideCurrent();
  bars.hideCurrent();
  bars.show('new');
  vi.advanceTimersByTime(3000);
  expect([bars.current?.message, bars.isLeaving]).toEqual(['new', false]);
});
