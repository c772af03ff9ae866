import { formatClockTime, localDayOf } from '#/design_system/figures/activity_time';
import { HomeMessages } from '#/l10n/home_messages';

/** "3:05 PM", "yesterday at 3:05 PM", "Mar 4 at 3:05 PM" or, in another year, "Mar 4, 2025 at 3:05 PM". */
export function offlineWhen(time: Date, now = new Date()): string {
  const clock = formatClockTime(time);
  if (time >= localDayOf(now)) {
    return clock;
  }
  // Not 24 hours before: a day has 23 or 25 of them when the clocks change.
  if (time >= new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1)) {
    return HomeMessages.offlineWhenYesterday(clock);
  }
  const isThisYear = time.getFullYear() === now.getFullYear();
  const date = new Intl.DateTimeFormat('en-US', {
    month: 'short',
    day: 'numeric',
    year: isThisYear ? undefined : 'numeric',
  });
  return HomeMessages.offlineWhenDate(date.format(time), clock);
}
