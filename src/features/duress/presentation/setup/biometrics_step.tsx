/*
 * Asks whether the biometric unlock should be turned off along with the setup, and reports the
 * answer through onChoose as turnOff true or false. The step changes nothing itself and keeps no
 * state. After a failed attempt it can be shown again with hasFailed, which adds an alert below
 * the texts and scrolls it into view.
 */
import type { BiometricKind } from '#/core/security/biometric_auth';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { FaceIcon, FingerprintIcon } from '#/design_system/icons/icons';
import type { StepPosition } from '#/design_system/steps/step_bar';
import { StepFrame } from '#/design_system/steps/step_frame';
import styles from '#/design_system/steps/step_text.module.css';
import { DuressMessages } from '#/l10n/duress_messages';
import { DuressSetupMessages } from '#/l10n/duress_setup_messages';
import { duressBiometricName, duressSentenceStart } from '../parts/duress_biometric_name';

interface BiometricsStepProps {
  readonly kind: BiometricKind;
  readonly hasFailed: boolean;
  readonly position: StepPosition;
  readonly onBack: () => void;
  readonly onChoose: (choice: { readonly turnOff: boolean }) => void;
}

export function BiometricsStep({ kind, hasFailed, position, onBack, onChoose }: BiometricsStepProps) {
  const name = duressBiometricName(kind);
  // Whatever is not a fingerprint gets the face icon, the same split as in duressBiometricName, so
  // that picture and words agree.
  const KindIcon = kind === 'fingerprint' ? FingerprintIcon : FaceIcon;
  return (
    <StepFrame
      title={DuressMessages.duressMode}
      onBack={onBack}
      position={position}
      actions={
        <>
          <ZareriCtaButton
            label={DuressMessages.duressFaceTurnOff(name)}
            viewKey="duress_biometrics_off"
            onPressed={() => onChoose({ turnOff: true })}
          />
          <button
            type="button"
            className={styles.quiet}
            data-key="duress_biometrics_keep"
            onClick={() => onChoose({ turnOff: false })}
          >
            {DuressMessages.duressFaceKeep(name)}
          </button>
        </>
      }
    >
      <div className={styles.centred}>
        <span className={styles.icon}>
          <KindIcon size={72} strokeWidth={1.5} />
        </span>
        <h2 className={styles.headline}>{DuressMessages.duressFaceTitle(name)}</h2>
        <p className={styles.text}>{DuressMessages.duressFaceBody(duressSentenceStart(name))}</p>
        <p className={styles.strong}>{DuressSetupMessages.onlyPins}</p>
        {hasFailed && (
          <p ref={showOnSmallPhones} className={styles.error} role="alert">
            {DuressMessages.failed}
          </p>
        )}
      </div>
    </StepFrame>
  );
}

/** There the end of the text lies below the edge, and a failure that nobody sees looks like a tap that missed. */
function showOnSmallPhones(error: HTMLElement | null): void {
  // React calls this with the element when it appears and with null when it goes, hence the
  // question mark. Being declared outside the component, the function stays the same between
  // renders, so a new render does not scroll again.
  error?.scrollIntoView({ block: 'center' });
}
