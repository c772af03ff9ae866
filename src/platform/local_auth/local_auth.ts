/** "strong" is a sensor that the device vouches for without saying which one it is. */
export type BiometricType = 'face' | 'fingerprint' | 'iris' | 'strong' | 'weak';

/**
 * The device's own prompt that proves the person is there. It answers false when the person cancels or fails, and
 * throws a `LocalAuthError` when the device could not ask.
 */
export interface LocalAuth {
  isDeviceSupported(): Promise<boolean>;
  canCheckBiometrics(): Promise<boolean>;
  availableBiometrics(): Promise<BiometricType[]>;
  /** False where the device also takes its own PIN or password: a screen that may not accept these offers no prompt. */
  readonly canAskForBiometricOnly: boolean;
  /**
   * Prompts, and makes this device's owner the one whom `authenticate` accepts from now on. Only for someone who
   * has proved to own the wallet: whoever sits at the device may enrol.
   */
  enrol(request: { reason: string }): Promise<boolean>;
  /** With `biometricOnly` the device's PIN or password does not count. */
  authenticate(request: { reason: string; biometricOnly: boolean }): Promise<boolean>;
}

export class LocalAuthError extends Error {
  override readonly name = 'LocalAuthError';
}
