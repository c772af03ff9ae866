/*
 * Shows the warning about a missing backup, with one button that follows it up and another that
 * puts it away. The card keeps no state: whoever renders it decides by the callbacks whether it
 * stays.
 */
import { IconButton } from '#/design_system/controls/icon_button';
import { CloseIcon, WarningIcon } from '#/design_system/icons/icons';
import { SettingsMessages } from '#/l10n/settings_messages';
import styles from './backup_reminder_card.module.css';

interface BackupReminderCardProps {
  readonly onTap: () => void;
  readonly onDismiss: () => void;
}

export function BackupReminderCard({ onTap, onDismiss }: BackupReminderCardProps) {
  // The two buttons are siblings, because HTML allows no button within a button. A tap on the
  // cross therefore doesn't set off onTap as well.
  return (
    <div className={styles.card}>
      <button
        type="button"
        className={styles.reminder}
        data-key="settings_backup_reminder"
        data-ripple
        onClick={onTap}
      >
        <WarningIcon size={22} className={styles.icon} />
        <span className={styles.texts}>
          <span className={styles.title}>{SettingsMessages.backupReminderTitle}</span>
          <span>{SettingsMessages.backupReminderBody}</span>
        </span>
      </button>
      <span className={styles.dismiss}>
        <IconButton
          label={SettingsMessages.backupReminderDismiss}
          icon={CloseIcon}
          size={20}
          viewKey="settings_backup_reminder_dismiss"
          onPressed={onDismiss}
        />
      </span>
    </div>
  );
}
