/*
 * Puts a PIN prompt in the place of a page until a `PinGate` reports 'passed'. The component
 * builds the gate, starts it, hands each completed PIN to `enter` and maps the gate's state onto
 * the prompt. Biometrics are reported as checked and unavailable, so the PIN is the one way
 * through.
 */
import type { ReactNode } from 'react';
import type { Result } from '#/core/error/result';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { FingerprintIcon } from '#/design_system/icons/first_icons';
import { PinBiometricGate } from '#/design_system/pin/pin_biometric_gate';
import { BackAppBar } from '#/design_system/steps/back_app_bar';
import { GlassScaffold } from '#/design_system/surfaces/glass_scaffold';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { PinGate } from './pin_gate';

interface PinRequiredGateProps {
  readonly session: WalletSessionManager;
  /**
   * Only whether the result is ok counts; the value inside it isn't used.
   */
  readonly verifyPin: (pin: string) => Promise<Result<unknown>>;
  /** Left out: there is always a PIN. */
  readonly pinExists?: () => Promise<boolean>;
  /** Why the PIN is asked for. */
  readonly message?: string;
  readonly children: ReactNode;
}

/** Shows a screen only to someone who has entered the PIN since the app locked. */
export function PinRequiredGate({
  session,
  verifyPin,
  pinExists,
  message = UnlockMessages.pinRequired,
  children,
}: PinRequiredGateProps) {
  // The second callback matters when `pinExists` is given: without `start` the gate would remain
  // in 'reading' and no prompt would appear.
  const gate = useBloc(
    () => new PinGate({ session, verifyPin, pinExists }),
    (gate) => void gate.start(),
  );
  const { status, errorMessage, cooldown } = useBlocState(gate, (state) => state);
  // Before this point the children aren't part of the tree, so their effects don't run behind the
  // prompt.
  if (status === 'passed') {
    return children;
  }
  // During 'reading' there is just the bar. Someone without a PIN thus doesn't see a prompt flash
  // by before the page opens.
  return (
    <GlassScaffold appBar={<BackAppBar />}>
      {status !== 'reading' && (
        <PinBiometricGate
          title={UnlockMessages.enterPin}
          subtitle={message}
          busy={status === 'verifying'}
          busyLabel={UnlockMessages.verifying}
          errorMessage={errorMessage}
          cooldown={cooldown}
          biometricChecked
          biometricAvailable={false}
          biometricFailed={false}
          biometricIcon={FingerprintIcon}
          onBiometric={() => {}}
          onCompleted={(pin) => void gate.enter(pin)}
        />
      )}
    </GlassScaffold>
  );
}
