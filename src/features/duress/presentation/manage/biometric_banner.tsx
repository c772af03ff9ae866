/*
 * Warns that biometrics are still on and offers to turn them off. Whether the warning is due is
 * for the caller to decide; once rendered, it always shows.
 */
import type { BiometricKind } from '#/core/security/biometric_auth';
import { FaceIcon, FingerprintIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { DuressMessages } from '#/l10n/duress_messages';
import { duressBiometricName, duressSentenceStart } from '../parts/duress_biometric_name';
import rows from '../parts/duress_row.module.css';
import { DuressTip } from '../parts/duress_tip';

interface BiometricBannerProps {
  readonly kind: BiometricKind;
  readonly onTurnOff: () => void;
}

/** Biometrics may open what the duress PIN is to hide. */
export function BiometricBanner({ kind, onTurnOff }: BiometricBannerProps) {
  // Goes through `duressSentenceStart` because the name is put into the title. The icon knows two
  // cases: 'fingerprint' has its own, and any other kind gets the face.
  const name = duressSentenceStart(duressBiometricName(kind));
  return (
    <SettingsSection borderColor="rgb(245 166 35 / 45%)">
      <DuressTip
        icon={kind === 'fingerprint' ? FingerprintIcon : FaceIcon}
        tone="warning"
        title={DuressMessages.duressFaceBanner(name)}
        viewKey="duress_biometric_banner"
        action={
          <button
            type="button"
            className={rows.action}
            data-key="duress_biometric_banner_off"
            onClick={onTurnOff}
          >
            {DuressMessages.turnOffBiometrics}
          </button>
        }
      />
    </SettingsSection>
  );
}
