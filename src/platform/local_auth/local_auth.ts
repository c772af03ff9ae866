export type BiometricType = 'face' | 'fingerprint' | 'iris' | 'strong' | 'weak';

/** The device's own prompt that proves the person is there. */
export interface LocalAuth {
  isDeviceSupported(): Promise<boolean>;
  canCheckBiometrics(): Promise<boolean>;
  availableBiometrics(): Promise<BiometricType[]>;
  /** False when the person cancels or fails; throws when the device could not ask. */
  authenticate(request: { reason: string; biometricOnly: boolean }): Promise<boolean>;
}
