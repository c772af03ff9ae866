/*
 * Checks how the time of an activity is worded: as an age, as a row below a day header and as the
 * header itself. `now` is passed in, so results don't hang on the real clock.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { activityDayLabel, formatGroupedRowTime, formatRelativeTime, localDayOf } from './activity_time';

afterEach(() => void vi.unstubAllEnvs());

const now = new Date(2026, 2, 10, 15, 30);
const ago = (minutes: number) => new Date(now.getTime() - minutes * 60_000);

test.each([
  [-5, 'Just now'],
  [0.99, 'Just now'],
  [1, '1m ago'],
  [59.99, '59m ago'],
  [60, '1h ago'],
  [24 * 60 - 0.01, '23h ago'],
  [24 * 60, '1d ago'],
  [72 * 60, '3d ago'],
])('%d minutes ago', (minutes, text) => {
  expect(formatRelativeTime(ago(minutes), now)).toBe(text);
});

// At 15:30, 15 hours ago is 00:30 today, and 16 hours ago is 23:30 the day before.
test('below a day header, today counts from now and any other day is told by the clock', () => {
  expect(formatGroupedRowTime(ago(15 * 60), now)).toBe('15h ago');
  expect(formatGroupedRowTime(ago(16 * 60), now)).toBe('11:30 PM');
});

test('yesterday is the day before, also when the clocks changed and it had 23 hours', () => {
  vi.stubEnv('TZ', 'Europe/Berlin');
  // 24 hours before this is Saturday 23:10, so subtracting a day's length would skip Sunday.
  const monday = new Date(2026, 2, 30, 0, 10);
  const sunday = new Date(2026, 2, 29, 0, 20);
  const saturday = new Date(2026, 2, 28, 23, 50);
  const labels = [monday, sunday, saturday].map((time) => activityDayLabel(localDayOf(time), monday));
  expect(labels).toEqual(['Today', 'Yesterday', 'March 28, 2026']);
});
