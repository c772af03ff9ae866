/*
 * Turns the state of a backup into a list of short lines, each with a tone. A pause reason ends
 * the work early with a single warning; otherwise candidate lines are laid out in display order,
 * and those whose condition fails become false and are filtered out. The current time comes from
 * the caller, so the same input gives the same lines.
 */
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { formatRelativeTime } from '#/design_system/figures/activity_time';
import type { NoteTone } from '#/design_system/steps/step_note';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { errorText } from './error_text';

const minuteMs = 60_000;

interface StatusLine {
  readonly text: string;
  readonly tone: NoteTone;
}

interface StatusSurroundings {
  readonly provider: string;
  readonly now: Date;
  /** What went wrong stands right below. */
  readonly isExplained?: boolean;
}

/** How a backup stands that is on. One that waits for the user says only why. */
export function statusLines(
  backup: CloudBackupStatus,
  { provider, now, isExplained = false }: StatusSurroundings,
): readonly StatusLine[] {
  const { pauseReason, lastErrorText, lastVerifiedAtMs, nextRetryAtMs } = backup;
  if (pauseReason) {
    return [{ text: errorText(pauseReason, provider), tone: 'warning' }];
  }
  // These three are read only once no pause reason is left, as the single warning above doesn't
  // need them.
  const { walletsDeferred, walletsNeedingAttention, walletsPending } = backup;
  // The order here is the order on screen. General changes are mentioned only while no wallet is
  // pending, since the line about waiting wallets covers them. isExplained drops the line about
  // the failure but keeps the retry line, which tells something the explanation below doesn't have
  // to.
  const lines: (StatusLine | false)[] = [
    {
      text:
        lastVerifiedAtMs === null
          ? CloudBackupMessages.notBackedUp
          : CloudBackupMessages.cloudBackupStatusLastBackedUp(
              formatRelativeTime(new Date(lastVerifiedAtMs), now),
            ),
      tone: 'quiet',
    },
    walletsPending > 0 && {
      text: CloudBackupMessages.cloudBackupStatusWalletsWaiting(walletsPending),
      tone: 'quiet',
    },
    walletsDeferred > 0 && {
      text: CloudBackupMessages.cloudBackupStatusWalletsDeferred(walletsDeferred),
      tone: 'quiet',
    },
    walletsNeedingAttention.length > 0 && {
      text: CloudBackupMessages.cloudBackupStatusWalletsNeedAttention(walletsNeedingAttention.length),
      tone: 'warning',
    },
    backup.hasOtherPassword && { text: CloudBackupMessages.otherPassword, tone: 'warning' },
    backup.dirty && walletsPending === 0 && { text: CloudBackupMessages.changesWaiting, tone: 'quiet' },
    lastErrorText !== null && !isExplained && { text: CloudBackupMessages.lastTryFailed, tone: 'warning' },
    lastErrorText !== null &&
      nextRetryAtMs !== null &&
      nextRetryAtMs > now.getTime() && {
        text: CloudBackupMessages.cloudBackupStatusRetrying(timeUntil(nextRetryAtMs - now.getTime())),
        tone: 'dim',
      },
  ];
  return lines.filter((line) => line !== false);
}

/**
 * Expects a positive wait, which the caller has checked. It rounds down at both steps: 90 minutes
 * become 1 hour, 12.9 become 12 minutes, and 30 seconds become 0 and so "soon".
 */
function timeUntil(waitMs: number): string {
  const minutes = Math.trunc(waitMs / minuteMs);
  if (minutes < 1) {
    return CloudBackupMessages.soon;
  }
  return minutes < 60
    ? CloudBackupMessages.cloudBackupInMinutes(minutes)
    : CloudBackupMessages.cloudBackupInHours(Math.trunc(minutes / 60));
}
