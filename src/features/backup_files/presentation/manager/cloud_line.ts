/*
 * Turns the cloud status into one line of text and a flag for the warning colour. The first case
 * that fits wins: unknown, off, paused, failed wallets, then the age of the last backup.
 */
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { sinceBackup } from '#/features/restore/presentation/since_backup';
import { BackupMessages } from '#/l10n/backup_messages';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';

interface CloudLine {
  readonly text: string;
  readonly needsAttention: boolean;
}

/** How the cloud backup stands, in one line. Null: nobody knows yet. */
export function cloudLine(status: CloudBackupStatus | null, now: Date): CloudLine {
  if (!status) {
    return { text: BackupMessages.automatic, needsAttention: false };
  }
  if (!status.enabled) {
    return { text: BackupMessages.cloudOff, needsAttention: false };
  }
  // Stands before the count of failed wallets, so a paused backup with two failed ones says only
  // that it is paused.
  if (status.pauseReason !== null) {
    return { text: BackupMessages.paused, needsAttention: true };
  }
  const failed = status.walletsNeedingAttention.length;
  if (failed > 0) {
    return {
      text: CloudBackupMessages.cloudBackupStatusWalletsNeedAttention(failed),
      needsAttention: true,
    };
  }
  // The status judges by the same `now`, so an old backup can need attention although no wallet
  // failed.
  return {
    text: lastBackup(status.lastVerifiedAtMs, now),
    needsAttention: status.needsAttention(now.getTime()),
  };
}

function lastBackup(timeMs: number | null, now: Date): string {
  return timeMs === null
    ? BackupMessages.notBackedUp
    : sinceBackup(timeMs, now, CloudBackupMessages.cloudBackupStatusLastBackedUp);
}
