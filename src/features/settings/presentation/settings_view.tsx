import { AtIcon, ContactsIcon, KeyIcon } from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { SettingsMessages } from '#/l10n/settings_messages';
import styles from './settings_view.module.css';

interface SettingsViewProps {
  readonly onBack?: () => void;
  readonly onRecoveryPhrase: () => void;
  readonly onAddressBook: () => void;
  /** Left out: the wallet's chain has none. */
  readonly onAliases?: () => void;
}

export function SettingsView({ onBack, onRecoveryPhrase, onAddressBook, onAliases }: SettingsViewProps) {
  return (
    <ZareriScaffold title={SettingsMessages.settings} onBack={onBack}>
      <div className={styles.page}>
        <SettingsSection>
          <SettingsRow
            icon={KeyIcon}
            iconBackground="#7a5a12"
            title={SettingsMessages.recoveryPhrase}
            viewKey="settings_view_seed"
            onTap={onRecoveryPhrase}
          />
          <SettingsRow
            icon={ContactsIcon}
            iconBackground="#1d5f8a"
            title={SettingsMessages.addressBook}
            viewKey="settings_contacts"
            onTap={onAddressBook}
          />
          {onAliases && (
            <SettingsRow
              icon={AtIcon}
              iconBackground="#1f6b4a"
              title={SettingsMessages.aliases}
              viewKey="settings_aliases"
              onTap={onAliases}
            />
          )}
        </SettingsSection>
      </div>
    </ZareriScaffold>
  );
}
