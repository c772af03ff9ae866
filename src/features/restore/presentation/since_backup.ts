/*
 * Gives the age of a backup in words, with one fixed phrase for less than a minute and for times
 * ahead of `now`.
 */
import { formatRelativeTime } from '#/design_system/figures/activity_time';
import { CloudRestoreMessages } from '#/l10n/cloud_restore_messages';

/** `tell` gets "2m ago" and the like. */
export function sinceBackup(timeMs: number, now: Date, tell: (when: string) => string): string {
  return now.getTime() - timeMs < 60_000
    ? CloudRestoreMessages.backedUpNow
    : tell(formatRelativeTime(new Date(timeMs), now));
}
