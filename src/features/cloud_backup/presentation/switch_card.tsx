/*
 * Shows the cloud backup switch and, under it, the parts that fit the current state. Running work
 * and the standing of the backup exclude each other, while an error can appear beside either. The
 * card keeps no state: it draws what it is given and reports a toggle through onToggled, so the
 * switch moves only when the owner passes a new state.
 */
import { CloudIcon, ErrorCircleIcon } from '#/design_system/icons/icons';
import { StepNote } from '#/design_system/steps/step_note';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { SettingsToggleRow } from '#/design_system/surfaces/settings_toggle_row';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { BackupLines } from './backup_lines';
import type { CloudBackupSettingsState } from './cloud_backup_settings_state';
import { errorText } from './error_text';
import { StatusRows } from './status_rows';
import styles from './switch_card.module.css';

interface SwitchCardProps {
  readonly state: CloudBackupSettingsState;
  readonly provider: string;
  readonly now: Date;
  readonly onToggled: (isOn: boolean) => void;
}

/** The switch, and below it what the backup does, how it stands, and what went wrong. */
export function SwitchCard({ state, provider, now, onToggled }: SwitchCardProps) {
  const { backup, error, isBusy, supported, work } = state;
  // When the error is the very reason for the pause, the status would say the same sentence as the
  // error below, so the status is left out.
  const isSaidAlready = error !== null && error === backup.pauseReason;
  return (
    <SettingsSection>
      <SettingsToggleRow
        icon={CloudIcon}
        iconBackground={tileColors.teal}
        title={CloudBackupMessages.cloudBackupToggleLabel(provider)}
        value={backup.enabled || work === 'enabling'}
        viewKey="cloud_backup_toggle"
        onChanged={supported && !isBusy ? onToggled : undefined}
      />
      {!supported && (
        <div className={styles.note}>
          <StepNote text={CloudBackupMessages.unavailable} viewKey="cloud_backup_unsupported" />
        </div>
      )}
      {work && (
        <BackupLines leading={<ProgressCircle size={24} thickness={3} />} viewKey="cloud_backup_busy">
          <p className={styles.work} role="status">
            {busyText(state)}
          </p>
          <StepNote text={CloudBackupMessages.keepOpen} tone="dim" />
        </BackupLines>
      )}
      {!work && backup.enabled && !isSaidAlready && (
        <div className={styles.status}>
          <StatusRows backup={backup} provider={provider} now={now} isExplained={error !== null} />
          {/* As high as what stands there while it works, so that nothing below moves then. */}
          <div className={styles.room} aria-hidden>
            <BackupLines leading={null}>
              <p className={styles.work}>{CloudBackupMessages.busy.backingUp}</p>
              <StepNote text={CloudBackupMessages.keepOpen} />
            </BackupLines>
          </div>
        </div>
      )}
      {error && (
        <BackupLines leading={<ErrorCircleIcon className={styles.error} />} viewKey="cloud_backup_error">
          <StepNote text={errorText(error, provider)} tone="error" />
        </BackupLines>
      )}
    </SettingsSection>
  );
}

/**
 * Counts are shown only while enabling and once both numbers are there. A done count of 0 is fine,
 * as it is compared with null, but a total of 0 or null falls back to the general text for the
 * work. With no work the text is empty.
 */
function busyText({ work, progressDone, progressTotal }: CloudBackupSettingsState): string {
  if (work === 'enabling' && progressDone !== null && progressTotal) {
    return CloudBackupMessages.cloudBackupBusyCapturing(progressDone, progressTotal);
  }
  return work ? CloudBackupMessages.busy[work] : '';
}
