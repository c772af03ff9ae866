import { useEffect, useEffectEvent, useRef } from 'react';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import type { Icon } from '../icons/create_icon';
import { PinCodeBody } from './pin_code_body';

export interface PinBiometricGateProps {
  readonly hero?: boolean;
  readonly logoAsset?: string;
  /** The owner knows whether biometrics are available. */
  readonly biometricChecked: boolean;
  readonly biometricAvailable: boolean;
  /** An attempt has failed: the next one begins with a tap. */
  readonly biometricFailed: boolean;
  /** A PIN or a biometric answer is being checked. */
  readonly busy: boolean;
  readonly title: string;
  readonly subtitle: string;
  readonly busyLabel: string;
  readonly errorMessage: string | null;
  readonly cooldown: PinCooldown | null;
  readonly biometricIcon: Icon;
  readonly onBiometric: () => void;
  readonly onCompleted: (pin: string) => void;
}

/** Asks for the PIN or, where that may be used, for the device's biometrics, the first time without a tap. */
export function PinBiometricGate(props: PinBiometricGateProps) {
  const { hero, logoAsset, title, subtitle, busyLabel, busy, errorMessage, cooldown, onCompleted } = props;
  const offersBiometrics = props.biometricChecked && props.biometricAvailable;
  useFirstPrompt(offersBiometrics && !props.biometricFailed && !busy, props.onBiometric);
  return (
    <PinCodeBody
      hero={hero}
      logoAsset={logoAsset}
      title={title}
      // Still there when a wait has been counted down: one second would pass unread.
      subtitle={errorMessage ?? subtitle}
      isError={errorMessage !== null}
      error={errorMessage !== null}
      cooldown={cooldown}
      enabled={!busy}
      busyLabel={busy ? busyLabel : undefined}
      onBiometric={offersBiometrics ? props.onBiometric : undefined}
      biometricIcon={offersBiometrics ? props.biometricIcon : undefined}
      onCompleted={onCompleted}
    />
  );
}

/** Calls `onBiometric` once in the component's life, after the frame in which it became possible. */
function useFirstPrompt(isPossible: boolean, onBiometric: () => void): void {
  const hasPrompted = useRef(false);
  const prompt = useEffectEvent(onBiometric);
  useEffect(() => {
    if (!isPossible || hasPrompted.current) {
      return;
    }
    const frame = requestAnimationFrame(() => {
      hasPrompted.current = true;
      prompt();
    });
    return () => cancelAnimationFrame(frame);
  }, [isPossible]);
}
