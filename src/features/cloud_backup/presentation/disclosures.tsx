/*
 * Lists the fixed notes on what to know about the backup, in a section of their own that depends
 * on nothing but the provider's name.
 */
import { StepNote } from '#/design_system/steps/step_note';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import styles from './disclosures.module.css';

export function Disclosures({ provider }: { provider: string }) {
  // The order here is the order on the page. Each text is also its item's React key, so no two may
  // be equal.
  const texts = [
    CloudBackupMessages.cloudBackupDisclosureAccount(provider),
    CloudBackupMessages.disclosurePassphrase,
    CloudBackupMessages.cloudBackupDisclosureOff(provider),
    CloudBackupMessages.disclosurePhrases,
  ];
  return (
    <SettingsSection title={CloudBackupMessages.goodToKnow}>
      <ul className={styles.list}>
        {texts.map((text) => (
          <li key={text}>
            <StepNote text={text} />
          </li>
        ))}
      </ul>
    </SettingsSection>
  );
}
