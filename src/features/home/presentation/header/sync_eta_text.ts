import { HomeMessages } from '#/l10n/home_messages';

const minuteMs = 60_000;

/**
 * How long a sync still takes, such as "2h 5m left"; null when nobody knows.
 *
 * @param eta In milliseconds.
 */
export function syncEtaText(eta: number | null): string | null {
  if (eta === null) {
    return null;
  }
  const minutes = Math.trunc(eta / minuteMs);
  if (minutes < 1) {
    return HomeMessages.syncEtaUnderMinute;
  }
  return minutes < 60
    ? HomeMessages.syncEtaMinutes(minutes)
    : HomeMessages.syncEtaHoursMinutes(Math.trunc(minutes / 60), minutes % 60);
}
