import { HistoryMessages } from '#/l10n/history_messages';

const minuteMs = 60_000;
// Made for each text: one that is kept would stay in the time zone that the user has left.
const clock = () => new Intl.DateTimeFormat('en-US', { hour: 'numeric', minute: '2-digit' });
const mediumDate = () => new Intl.DateTimeFormat('en-US', { dateStyle: 'medium' });
const longDate = () => new Intl.DateTimeFormat('en-US', { dateStyle: 'long' });

/** "2m ago". A time in the future is now: clocks differ. */
export function formatRelativeTime(time: Date, now = new Date()): string {
  const minutes = Math.trunc((now.getTime() - time.getTime()) / minuteMs);
  const hours = Math.trunc(minutes / 60);
  if (minutes < 1) {
    return HistoryMessages.justNow;
  }
  if (hours < 1) {
    return HistoryMessages.historyMinutesAgo(minutes);
  }
  return hours < 24
    ? HistoryMessages.historyHoursAgo(hours)
    : HistoryMessages.historyDaysAgo(Math.trunc(hours / 24));
}

/** For a row below the name of its day: "3:05 PM", or how long ago it was today. */
export function formatGroupedRowTime(time: Date, now = new Date()): string {
  return isSameDay(time, now) ? formatRelativeTime(time, now) : formatClockTime(time);
}

/** "3:05 PM", with an ordinary blank. */
export function formatClockTime(time: Date): string {
  return clock()
    .format(time)
    .replace(/[\u202f\u00a0]/g, ' ');
}

/** "Jan 2, 2026" */
export function formatDate(time: Date): string {
  return mediumDate().format(time);
}

/** "Jan 2, 2026, 3:05 PM" */
export function formatDateAndTime(time: Date): string {
  return `${formatDate(time)}, ${formatClockTime(time)}`;
}

/** The midnight that the day began with, on the user's own calendar. */
export function localDayOf(time: Date): Date {
  return new Date(time.getFullYear(), time.getMonth(), time.getDate());
}

export function activityDayLabel(day: Date, now = new Date()): string {
  if (isSameDay(day, now)) {
    return HistoryMessages.today;
  }
  // Not 24 hours before: a day has 23 or 25 of them when the clocks change.
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  return isSameDay(day, yesterday) ? HistoryMessages.yesterday : longDate().format(day);
}

function isSameDay(a: Date, b: Date): boolean {
  return localDayOf(a).getTime() === localDayOf(b).getTime();
}
