/*
 * Shows the cloud account behind the backup as a single row, with an initial, a name and a
 * caption.
 */
import { PersonIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import styles from './account_card.module.css';
import { BackupRow } from './backup_row';

interface AccountCardProps {
  /** As the cloud calls the account. */
  readonly label: string | null;
  readonly provider: string;
}

export function AccountCard({ label, provider }: AccountCardProps) {
  // Serves as the title when the label is null or empty; the caption then says that the user is
  // signed in.
  const account = CloudBackupMessages.cloudBackupAccountCaption(provider);
  // It may be a path, which breaks after its slashes.
  const name = label?.replaceAll('/', '/\u200b');
  // The first letter or digit of any script: "/home/anna" gives "H". Without one the person icon
  // stands in.
  const initial = label?.match(/[\p{L}\p{N}]/u)?.[0].toUpperCase();
  return (
    <SettingsSection>
      <BackupRow
        leading={
          <span className={styles.avatar} aria-hidden>
            {initial ?? <PersonIcon size={20} />}
          </span>
        }
        title={name || account}
        caption={label ? account : CloudBackupMessages.signedIn}
        viewKey="cloud_backup_account"
      />
    </SettingsSection>
  );
}
