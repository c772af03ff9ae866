/*
 * The requests that the security settings bloc answers, as value classes joined in one union.
 */
import { Value } from '#/toolkit/value';

export class SecurityLoadRequested extends Value {}

export class SecurityBiometricToggled extends Value<{ enabled: boolean }> {}

/** Each PIN as it was entered. */
export class SecurityChangePinSubmitted extends Value<{
  currentPin: string;
  newPin: string;
  confirmPin: string;
}> {
  /**
   * A PIN field added above has to be named here as well.
   */
  static override readonly secretFields = ['currentPin', 'newPin', 'confirmPin'];
}

export type SecuritySettingsEvent =
  SecurityLoadRequested | SecurityBiometricToggled | SecurityChangePinSubmitted;
