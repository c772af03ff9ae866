import type { BiometricKind } from '#/core/security/biometric_auth';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import { Value } from '#/toolkit/value';

export class UnlockState extends Value<{
  readonly status: 'prompt' | 'unlocking' | 'unlocked';
  /** The fields about biometrics are known. */
  readonly biometricChecked: boolean;
  readonly biometricAvailable: boolean;
  readonly biometricKind: BiometricKind;
  /** An attempt failed: the next one begins with a tap. */
  readonly biometricFailed: boolean;
  /** What was wrong with the last PIN. */
  readonly errorMessage: string | null;
  readonly pinCooldown: PinCooldown | null;
}> {
  static override readonly oneShotFields = { errorMessage: null };

  static readonly initial = new UnlockState({
    status: 'prompt',
    biometricChecked: false,
    biometricAvailable: false,
    biometricKind: 'none',
    biometricFailed: false,
    errorMessage: null,
    pinCooldown: null,
  });
}
