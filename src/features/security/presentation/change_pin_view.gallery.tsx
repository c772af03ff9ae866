/*
 * Plays the PIN change without a bloc, counting the entered PINs to find the step and the round.
 */
import { useState } from 'react';
import { PinCooldown } from '#/core/security/pin_cooldown';
import { SecurityMessages } from '#/l10n/security_messages';
import { ChangePinView } from './change_pin_view';

const steps = ['current', 'new', 'confirmation'] as const;

/** The first round ends with a refusal, the second one with a wait. */
export default function ChangingPin() {
  const [entered, setEntered] = useState(0);
  // After three PINs the round is 1 and the step is 'current' again, now with the error.
  const round = Math.floor(entered / steps.length);
  const [cooldown, setCooldown] = useState<PinCooldown | null>(null);
  return (
    <ChangePinView
      step={steps[entered % steps.length] ?? 'current'}
      error={round > 0 ? SecurityMessages.currentPinIncorrect : null}
      cooldown={cooldown}
      isWorking={false}
      onCompleted={() => {
        // Here entered is still the count before this PIN, so 5 means the sixth, which ends the
        // second round. The next PIN clears the wait.
        setCooldown(entered === 5 ? PinCooldown.forWait(30_000) : null);
        setEntered(entered + 1);
      }}
    />
  );
}
