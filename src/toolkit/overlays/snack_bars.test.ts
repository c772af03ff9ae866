/*
 * Drives SnackBars through fake time and looks at which bar is current and whether it is leaving.
 * A bar has 4000 ms by default and then 160 ms to leave, so the steps of 200 ms go just past an
 * exit.
 */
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
  // The second one began at 4160, leaves at 8160 and is gone at 8320, before the 8400 reached
  // here.
  vi.advanceTimersByTime(4200);
  expect(bars.current).toBeNull();
});

test('one that is hidden early gives way, and its old timer leaves the next one alone', () => {
  const bars = new SnackBars();
  bars.show('old');
  vi.advanceTimersByTime(3000);
  bars.hideCurrent();
  // While a bar is leaving this does nothing, so its exit is neither restarted nor passed on to
  // the next one.
  bars.hideCurrent();
  bars.show('new');
  // The new one began at 3160 and has had 2840 ms by now; the old timer would have fired at 4000.
  vi.advanceTimersByTime(3000);
  expect([bars.current?.message, bars.isLeaving]).toEqual(['new', false]);
});

test('a message that is there already stays longer in place of coming twice', () => {
  const bars = new SnackBars();
  for (const message of ['Still opening', 'Copied', 'Still opening', 'Copied']) {
    bars.show(message);
    vi.advanceTimersByTime(1000);
  }
  // The repeat at 2000 moved the first message's end to 6000, and this stops 1 ms before. The
  // repeated "Copied" was still waiting and kept its place in the queue.
  vi.advanceTimersByTime(1999);
  expect([bars.current?.message, bars.isLeaving]).toEqual(['Still opening', false]);
  vi.advanceTimersByTime(201);
  expect(bars.current?.message).toBe('Copied');
  vi.advanceTimersByTime(4200);
  expect(bars.current).toBeNull();

  // A bar that is leaving can't be prolonged, so the same text queues as a new one. It begins
  // after 160 ms and has as much left at 4000.
  bars.show('Copied');
  bars.hideCurrent();
  bars.show('Copied');
  vi.advanceTimersByTime(4000);
  expect([bars.current?.message, bars.isLeaving]).toEqual(['Copied', false]);
});

test('a message goes with what it was about, shown or not', () => {
  const bars = new SnackBars();
  const [endFirst, endSecond] = [bars.show('first'), bars.show('second')];
  bars.show('third');
  // A waiting message is dropped at once, while the one on show still goes through its exit.
  endSecond();
  endFirst();
  vi.advanceTimersByTime(200);
  expect(bars.current?.message).toBe('third');
  // Its id is gone from the queue, so a second call leaves the third one alone.
  endFirst();
  vi.advanceTimersByTime(3000);
  expect([bars.current?.message, bars.isLeaving]).toEqual(['third', false]);
});

test('one whose action has the keys stays until they have gone on, and no time of another one is touched', () => {
  const bars = new SnackBars();
  bars.show('Contact removed', { action: { label: 'Undo', onPressed: () => {} } });
  vi.advanceTimersByTime(3900);
  const release = bars.hold();
  vi.advanceTimersByTime(60_000);
  expect(bars.isLeaving).toBe(false);
  release();
  vi.advanceTimersByTime(3999);
  expect(bars.isLeaving).toBe(false);
  bars.show('next');
  vi.advanceTimersByTime(200);
  expect(bars.current?.message).toBe('next');
  vi.advanceTimersByTime(3000);
  // The held bar is no longer current, so this late release must not restart the time of the next
  // one, which has had 3039 ms and ends within the last step.
  release();
  vi.advanceTimersByTime(1000);
  expect(bars.isLeaving).toBe(true);
});
