/*
 * Lists the ways to back up and restore: the cloud row, if the device has a provider, then
 * restoring and saving a file. It keeps no state of its own and reports each tap as a location
 * through `onOpen`. The wording of the cloud row and its warning colour come from `cloudLine`,
 * which weighs the status against `now`.
 */
import type { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { providerName } from '#/core/backup/transport/provider_name';
import { ArrowUpFromLineIcon, CloudIcon, RestoreIcon } from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { BackupMessages } from '#/l10n/backup_messages';
import styles from './backup_pages.module.css';
import { cloudLine } from './cloud_line';

interface BackupManagerViewProps {
  /** Null where there is no cloud. */
  readonly provider: CloudProvider | null;
  /** Null until it is read. */
  readonly status: CloudBackupStatus | null;
  /**
   * Passed in instead of read here, so a new value from the parent is what makes the age of the
   * last backup move on.
   */
  readonly now: Date;
  /**
   * Left out where there is no page to go back to.
   */
  readonly onBack?: () => void;
  /**
   * Gets the path of the page to open. The parent does the navigation and can read the status anew
   * afterwards.
   */
  readonly onOpen: (location: string) => void;
}

export function BackupManagerView({ provider, status, now, onBack, onOpen }: BackupManagerViewProps) {
  // Worked out even without a provider, when the row isn't shown. While the status is null, the
  // row has a neutral text and no on or off value, so it doesn't claim that the cloud is off
  // before anybody knows.
  const { text, needsAttention } = cloudLine(status, now);
  return (
    <ZareriScaffold title={BackupMessages.manager} onBack={onBack}>
      <div className={styles.page}>
        {provider && (
          <SettingsSection>
            <SettingsRow
              icon={CloudIcon}
              iconBackground={tileColors.blue}
              title={BackupMessages.backupCloudTitle(providerName(provider))}
              subtitle={text}
              subtitleColor={needsAttention ? 'var(--warning)' : undefined}
              value={status ? (status.enabled ? BackupMessages.on : BackupMessages.off) : undefined}
              viewKey="backup_manager_cloud"
              onTap={() => onOpen('/settings/cloud-backup')}
            />
          </SettingsSection>
        )}
        <SettingsSection>
          <SettingsRow
            icon={RestoreIcon}
            iconBackground={tileColors.green}
            title={BackupMessages.restore}
            subtitle={BackupMessages.restoreBody}
            viewKey="backup_manager_restore"
            onTap={() => onOpen('/onboarding/backup-restore')}
          />
          <SettingsRow
            icon={ArrowUpFromLineIcon}
            iconBackground={tileColors.violet}
            title={BackupMessages.create}
            subtitle={BackupMessages.createBody}
            viewKey="backup_manager_create"
            onTap={() => onOpen('/settings/backup/save')}
          />
        </SettingsSection>
      </div>
    </ZareriScaffold>
  );
}
