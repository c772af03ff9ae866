import type { BiometricKind } from '#/core/security/biometric_auth';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import { Value } from '#/toolkit/value';

/** "working": the PIN is being changed. "success": it has been. */
type SecuritySettingsStatus = 'loading' | 'loaded' | 'working' | 'success';

type SecurityError = 'currentPinIncorrect' | 'pinFormat' | 'pinTaken';

export class SecuritySettingsState extends Value<{
  readonly status: SecuritySettingsStatus;
  readonly biometricKind: BiometricKind;
  /** The loaded profile opens with biometrics. */
  readonly biometricEnabled: boolean;
  /** Only somebody who proved the PIN decides what else opens the app. */
  readonly canChangeUnlock: boolean;
  /** A sentence for the user. */
  readonly errorMessage: string | null;
  readonly securityError: SecurityError | null;
  /** PINs are not checked before it ends. */
  readonly pinCooldown: PinCooldown | null;
}> {
  static override readonly oneShotFields = { errorMessage: null, securityError: null, pinCooldown: null };

  static readonly initial = new SecuritySettingsState({
    status: 'loading',
    biometricKind: 'none',
    biometricEnabled: false,
    canChangeUnlock: true,
    errorMessage: null,
    securityError: null,
    pinCooldown: null,
  });

  /** The last PIN change was refused. */
  get isRefusal(): boolean {
    return (this.errorMessage ?? this.securityError ?? this.pinCooldown) !== null;
  }
}
