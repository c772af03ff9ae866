/*
 * Checks how a moment is worded against another: the time alone, yesterday, a date, or a date with
 * its year.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { offlineWhen } from './offline_when';

// The times below carry no offset and are read as local, and the clocks change on this zone's
// days.
beforeEach(() => vi.stubEnv('TZ', 'Europe/Berlin'));
afterEach(() => vi.unstubAllEnvs());

// The calendar day decides, not the hours between: 23:59 is yesterday two minutes later. A time
// still ahead, as in the second row, is shown without a day.
test.each([
  ['2026-06-10T21:00', '2026-06-10T09:05', '9:05 AM'],
  ['2026-06-10T21:00', '2026-06-11T00:30', '12:30 AM'],
  ['2026-06-10T00:01', '2026-06-09T23:59', 'yesterday at 11:59 PM'],
  ['2026-06-10T21:00', '2026-06-08T23:59', 'Jun 8 at 11:59 PM'],
  ['2026-01-01T08:00', '2025-12-31T22:10', 'yesterday at 10:10 PM'],
  ['2026-01-02T08:00', '2025-12-31T22:10', 'Dec 31, 2025 at 10:10 PM'],
  // The days when the clocks change: 23 hours, then 25.
  ['2026-03-30T00:10', '2026-03-29T00:05', 'yesterday at 12:05 AM'],
  ['2026-10-26T00:10', '2026-10-25T00:05', 'yesterday at 12:05 AM'],
  ['2026-10-26T23:50', '2026-10-24T23:55', 'Oct 24 at 11:55 PM'],
])('at %s, %s is "%s"', (now, time, text) => {
  expect(offlineWhen(new Date(time), new Date(now))).toBe(text);
});
