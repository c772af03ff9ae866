/** "strong" is a sensor that the device vouches for without saying which one it is. */
export type BiometricType = 'face' | 'fingerprint' | 'iris' | 'strong' | 'weak';

/** The device's own prompt that proves the person is there. */
export interface LocalAuth {
  isDeviceSupported(): Promise<boolean>;
  canCheckBiometrics(): Promise<boolean>;
  availableBiometrics(): Promise<BiometricType[]>;
  /**
   * False when the person cancels or fails; throws a `LocalAuthError` when the device could not ask.
   * With `biometricOnly` the device's PIN or password does not count.
   */
  authenticate(request: { reason: string; biometricOnly: boolean }): Promise<boolean>;
}

export class LocalAuthError extends Error {
  override readonly name = 'LocalAuthError';
}
