/*
 * Draws the security group of the settings: app lock, backup manager and duress mode. The state
 * supplies the subtitles, and the actions supply what a tap does. The lock row is there in any
 * case, the other two depend on what is available.
 */
import { CloudUploadIcon, LockIcon, ShieldIcon } from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { SettingsMessages } from '#/l10n/settings_messages';
import type { SettingsActions } from './settings_actions';
import type { SettingsState } from './settings_state';

interface SecuritySectionProps {
  readonly state: SettingsState;
  readonly actions: SettingsActions;
}

export function SecuritySection({ state, actions }: SecuritySectionProps) {
  // duressOn can also be null, which this line would turn into "off". The row below therefore
  // tests for null first and says that the state isn't known yet.
  const duressState = state.duressOn ? SettingsMessages.on : SettingsMessages.off;
  // The backup row hangs on its action, and cloudBackupAvailable decides only about the subtitle:
  // without a cloud the row stays, with no status under it.
  return (
    <SettingsSection title={SettingsMessages.security}>
      <SettingsRow
        icon={LockIcon}
        iconBackground={tileColors.blue}
        title={SettingsMessages.appLock}
        subtitle={state.biometricEnabled ? SettingsMessages.biometricsOn : SettingsMessages.biometricsOff}
        viewKey="settings_security"
        onTap={actions.openSecurity}
      />
      {actions.openBackupManager && (
        <SettingsRow
          icon={CloudUploadIcon}
          iconBackground={tileColors.teal}
          title={SettingsMessages.backupManager}
          subtitle={state.cloudBackupAvailable ? SettingsMessages.cloudBackup[state.cloudBackup] : undefined}
          viewKey="settings_backup_manager"
          onTap={actions.openBackupManager}
        />
      )}
      {state.duressAvailable && (
        <SettingsRow
          icon={ShieldIcon}
          iconBackground={tileColors.violet}
          title={SettingsMessages.duressMode}
          subtitle={state.duressOn === null ? SettingsMessages.notKnownYet : duressState}
          viewKey="settings_duress"
          onTap={actions.openDuress}
        />
      )}
    </SettingsSection>
  );
}
