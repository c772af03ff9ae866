/*
 * Shows whether the decoys are in the cloud backup, with a toggle, and offers to restore those
 * that the phone lacks. It holds no state: the toggle shows `backup.switchedOn` and moves only
 * when the owner passes a new view.
 */
import { providerName } from '#/core/backup/transport/provider_name';
import { GradientToggle } from '#/design_system/controls/gradient_toggle';
import { CloudDownloadIcon, CloudIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import type { DecoyBackupView } from '../../domain/decoy_backup_gateway';
import rows from '../parts/duress_row.module.css';
import { DuressTip } from '../parts/duress_tip';

interface BackupSectionProps {
  readonly backup: DecoyBackupView;
  readonly onSwitch: (isOn: boolean) => void;
  readonly onRestore: () => void;
}

export function BackupSection({ backup, onSwitch, onRestore }: BackupSectionProps) {
  const { provider, switchedOn, pending, restorable } = backup;
  // A pending backup goes first, so the provider isn't said to hold the decoys while some still
  // wait. The caption shows only while the backup is switched on.
  const caption = pending
    ? DuressMessages.backupPending
    : DuressMessages.duressBackupIncluded(providerName(provider));
  // The second row needs `restorable` above zero. The comparison matters, as a bare `restorable
  // &&` would make React print the 0.
  return (
    <SettingsSection title={DuressMessages.backup}>
      <DuressTip
        icon={CloudIcon}
        title={DuressMessages.backUpDecoys}
        body={switchedOn ? caption : undefined}
        bodyKey="duress_backup_caption"
        action={
          <GradientToggle
            value={switchedOn}
            semanticLabel={DuressMessages.backUpDecoys}
            viewKey="duress_backup_toggle"
            onChanged={onSwitch}
          />
        }
      />
      {restorable > 0 && (
        <DuressTip
          icon={CloudDownloadIcon}
          title={DuressMessages.duressBackupNotOnPhone(restorable)}
          viewKey="duress_backup_not_on_phone"
          action={
            <button
              type="button"
              className={rows.action}
              data-key="duress_backup_restore"
              onClick={onRestore}
            >
              {DuressMessages.restore}
            </button>
          }
        />
      )}
    </SettingsSection>
  );
}
