import type { PinCooldown } from '#/core/security/pin_cooldown';
import { Value } from '#/toolkit/value';

/**
 * - reauth, authenticating: the person proves who they are
 * - working: sharing is being switched on
 */
export type SharedNotesSettingsStatus = 'loading' | 'ready' | 'reauth' | 'authenticating' | 'working';

export type SharedNotesSettingsError = 'nameRequired' | 'wrongPin' | 'walletBusy' | 'unavailable';

export class SharedNotesSettingsState extends Value<{
  readonly status: SharedNotesSettingsStatus;
  readonly enabled: boolean;
  readonly author: string;
  /** Whether biometrics are available is known. */
  readonly biometricChecked: boolean;
  readonly biometricAvailable: boolean;
  /** The last biometric attempt failed or was cancelled. */
  readonly biometricFailed: boolean;
  readonly error: SharedNotesSettingsError | null;
  readonly pinCooldown: PinCooldown | null;
}> {
  static readonly initial = new SharedNotesSettingsState({
    status: 'loading',
    enabled: false,
    author: '',
    biometricChecked: false,
    biometricAvailable: false,
    biometricFailed: false,
    error: null,
    pinCooldown: null,
  });

  /** The PIN is asked for. A prompt for biometrics comes over the settings instead. */
  get isAskingForPin(): boolean {
    return this.status === 'reauth' || (this.status === 'authenticating' && !this.biometricAvailable);
  }

  get isBusy(): boolean {
    return this.status === 'authenticating' || this.status === 'working';
  }
}
