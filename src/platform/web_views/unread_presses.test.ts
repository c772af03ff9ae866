import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { UnreadPresses } from './unread_presses';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Which presses on a page were meant for what stood there before; the first comes at once, the others after these pauses. */
function unread(page: UnreadPresses, ...pauses: readonly number[]): readonly boolean[] {
  return [0, ...pauses].map((pause) => {
    vi.advanceTimersByTime(pause);
    return page.isNext(performance.now());
  });
}

test('who taps on and on when another page comes means the one before, until they pause or have seen it', () => {
  const [thief, shop] = [new UnreadPresses(), new UnreadPresses()];
  vi.advanceTimersByTime(1_000);
  expect(unread(thief, 100, 100)).toEqual([false, false, false]);
  vi.advanceTimersByTime(100);
  expect(unread(shop, 100, 390, 410, 100)).toEqual([true, true, true, false, false]);
  // The next site in the same place.
  shop.begin();
  vi.advanceTimersByTime(200);
  expect(unread(shop, ...Array(6).fill(350))).toEqual([true, true, true, true, true, true, false]);
  shop.begin();
  vi.advanceTimersByTime(500);
  expect(unread(shop)).toEqual([false]);
});

test('a single press can’t be meant for what has only just come', () => {
  const page = new UnreadPresses();
  vi.advanceTimersByTime(3_000);
  page.begin();
  vi.advanceTimersByTime(200);
  expect(unread(page)).toEqual([true]);
  vi.advanceTimersByTime(3_000);
  page.begin();
  vi.advanceTimersByTime(300);
  expect(unread(page)).toEqual([false]);
});
