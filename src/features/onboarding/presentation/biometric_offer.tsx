import { useRef } from 'react';
import { biometricPreferenceToken } from '#/core/profile/biometric_preference';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { BiometricOptInStep } from '#/features/unlock/presentation/biometric_opt_in_step';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { sl } from '#/toolkit/locator';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';

/** Offers biometric unlock with the new PIN, and does what the user chooses. The first tap counts. */
export function BiometricOffer({ onDone }: { onDone: () => void }) {
  const hasChosen = useRef(false);
  const choose = async (isWanted: boolean) => {
    if (hasChosen.current) {
      return;
    }
    hasChosen.current = true;
    if (isWanted) {
      await enableBiometrics();
    }
    onDone();
  };
  return <BiometricOptInStep onEnable={() => void choose(true)} onSkip={() => void choose(false)} />;
}

/** Without it the PIN still opens the app, so a failure is no reason to stay. */
async function enableBiometrics(): Promise<void> {
  const preference = sl.get(biometricPreferenceToken);
  try {
    if (await preference.isAvailable()) {
      await preference.enable();
    } else {
      sl.get(snackBarsToken).show(UnlockMessages.noBiometrics);
    }
  } catch (error) {
    AppLogger.w(`Onboarding: biometric unlock could not be enabled (${errorType(error)}).`);
  }
}
