/*
 * Draws the security settings from its props and keeps no state of its own. The row for changing
 * the PIN is there in each case, the biometric switch only when the device has a kind to offer.
 * Whether the switch can be used depends on how the app was unlocked, and a note below explains it
 * when it can't.
 */
import type { BiometricKind } from '#/core/security/biometric_auth';
import { FaceIcon, FingerprintIcon, PinIcon } from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { SettingsToggleRow } from '#/design_system/surfaces/settings_toggle_row';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { SecurityMessages } from '#/l10n/security_messages';
import styles from './security_settings_view.module.css';

interface SecuritySettingsViewProps {
  readonly biometricKind: BiometricKind;
  readonly biometricEnabled: boolean;
  /**
   * False takes the handler from the switch, which still shows its value. The PIN row stays
   * usable, since a PIN change asks for the current PIN anyway.
   */
  readonly canChangeUnlock: boolean;
  /** Left out: there is no page to go back to. */
  readonly onBack?: () => void;
  /**
   * Gets the wanted value. The view doesn't store it: the switch is given a new value only when
   * biometricEnabled changes.
   */
  readonly onBiometrics: (enabled: boolean) => void;
  readonly onChangePin: () => void;
}

export function SecuritySettingsView({
  biometricKind,
  biometricEnabled,
  canChangeUnlock,
  onBack,
  onBiometrics,
  onChangePin,
}: SecuritySettingsViewProps) {
  // With 'none' the switch and the note are both left out, even if canChangeUnlock is false, as
  // there is nothing to explain. Of the other kinds, 'face' gets the face icon and the rest the
  // fingerprint.
  const hasBiometrics = biometricKind !== 'none';
  return (
    <ZareriScaffold title={SecurityMessages.security} onBack={onBack}>
      <div className={styles.page}>
        <SettingsSection title={SecurityMessages.security}>
          {hasBiometrics && (
            <SettingsToggleRow
              icon={biometricKind === 'face' ? FaceIcon : FingerprintIcon}
              iconBackground={tileColors.green}
              title={SecurityMessages.biometricUnlock}
              value={biometricEnabled}
              viewKey="security_biometrics"
              onChanged={canChangeUnlock ? onBiometrics : undefined}
            />
          )}
          <SettingsRow
            icon={PinIcon}
            iconBackground="color-mix(in srgb, var(--accent-primary) 35%, #0b1526)"
            title={SecurityMessages.changePin}
            viewKey="security_change_pin"
            onTap={onChangePin}
          />
        </SettingsSection>
        {hasBiometrics && !canChangeUnlock && (
          <p className={`${styles.note} body-medium`}>{SecurityMessages.needsPin}</p>
        )}
      </div>
    </ZareriScaffold>
  );
}
