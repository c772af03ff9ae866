/*
 * Shows an offer with two answers and passes each tap straight to its callback; nothing is stored
 * here. Which icon is drawn depends on the biometric service, whose answer comes after the first
 * render, so the step is usable before that and only its picture may change.
 */
import { useEffect, useState } from 'react';
import { type BiometricKind, biometricAuthToken } from '#/core/security/biometric_auth';
import { GlassButton } from '#/design_system/controls/glass_button';
import { FaceIcon, FingerprintIcon } from '#/design_system/icons/icons';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { sl } from '#/toolkit/locator';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import styles from './biometric_opt_in_step.module.css';

interface BiometricOptInStepProps {
  readonly onEnable: () => void;
  readonly onSkip: () => void;
}

/** Offers to unlock with biometrics from now on. What enabling does is the owner's business. */
export function BiometricOptInStep({ onEnable, onSkip }: BiometricOptInStepProps) {
  // Whatever isn't 'fingerprint' gets the face, and so does null while the kind is still being
  // read. A fingerprint device therefore shows the face for a moment.
  const KindIcon = useBiometricKind() === 'fingerprint' ? FingerprintIcon : FaceIcon;
  // Goes to the heading, whose tabIndex of -1 lets code focus it without adding a stop for the Tab
  // key.
  const heading = useStepFocus();
  return (
    <div className={styles.step}>
      <div className={styles.offer}>
        <span className={styles.icon}>
          <KindIcon size={96} strokeWidth={1.25} />
        </span>
        <h1 ref={heading} className="headline-medium" tabIndex={-1} data-takes-focus>
          {UnlockMessages.biometricOptInTitle}
        </h1>
        <p className={styles.body}>{UnlockMessages.biometricOptInBody}</p>
      </div>
      <GlassButton
        label={UnlockMessages.enableBiometrics}
        viewKey="biometric_opt_in_enable"
        expand
        onPressed={onEnable}
      />
      <button type="button" className={styles.skip} data-key="biometric_opt_in_skip" onClick={onSkip}>
        {UnlockMessages.skipForNow}
      </button>
    </div>
  );
}

function useBiometricKind(): BiometricKind | null {
  const [kind, setKind] = useState<BiometricKind | null>(null);
  useEffect(() => {
    // The empty dependency list makes this one question per mount.
    void sl.get(biometricAuthToken).kind().then(setKind);
  }, []);
  return kind;
}
