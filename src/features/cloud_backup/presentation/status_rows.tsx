/*
 * Draws the standing of a backup as one sign with lines of text beside it. The texts come from
 * statusLines, while the sign is chosen separately from the same backup, so a new condition may
 * need a change in both places.
 */
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { CloudCheckIcon, CloudIcon, CloudSyncIcon, WarningIcon } from '#/design_system/icons/icons';
import { StepNote } from '#/design_system/steps/step_note';
import { BackupLines } from './backup_lines';
import { statusLines } from './status_lines';
import styles from './status_rows.module.css';

interface StatusRowsProps {
  readonly backup: CloudBackupStatus;
  readonly provider: string;
  readonly now: Date;
  /** What went wrong stands right below. */
  readonly isExplained: boolean;
}

export function StatusRows({ backup, ...surroundings }: StatusRowsProps) {
  const lines = statusLines(backup, surroundings);
  return (
    <BackupLines leading={<StatusSign backup={backup} />} viewKey="cloud_backup_status">
      {lines.map((line) => (
        <StepNote key={line.text} {...line} />
      ))}
    </BackupLines>
  );
}

function StatusSign({ backup }: { backup: CloudBackupStatus }) {
  const { dirty, lastErrorText, lastVerifiedAtMs, pauseReason, walletsNeedingAttention } = backup;
  const isInDoubt = backup.hasOtherPassword || walletsNeedingAttention.length > 0;
  // The most serious state wins: a backup that is dirty and also has an error gets the warning,
  // not the sync sign. isExplained plays no part here, so the warning stays even when the line
  // about the failure is left out.
  if (pauseReason || lastErrorText !== null || isInDoubt) {
    return <WarningIcon className={styles.warning} />;
  }
  if (dirty || backup.walletsPending + backup.walletsDeferred > 0) {
    return <CloudSyncIcon className={styles.waiting} />;
  }
  // Compares with null because 0 is a valid time and counts as backed up.
  return lastVerifiedAtMs === null ? (
    <CloudIcon className={styles.waiting} />
  ) : (
    <CloudCheckIcon className={styles.done} />
  );
}
