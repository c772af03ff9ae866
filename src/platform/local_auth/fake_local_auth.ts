import type { BiometricType, LocalAuth } from './local_auth';

export class FakeLocalAuth implements LocalAuth {
  /** What the device can read; none makes it unsupported. */
  biometrics: BiometricType[] = ['fingerprint'];
  /** The person's answer to the next prompts. An error is thrown, as by a device that can't ask. */
  answer: boolean | Error = true;
  readonly requests: Array<{ readonly reason: string; readonly biometricOnly: boolean }> = [];

  async isDeviceSupported(): Promise<boolean> {
    return this.biometrics.length > 0;
  }

  async canCheckBiometrics(): Promise<boolean> {
    return this.biometrics.length > 0;
  }

  async availableBiometrics(): Promise<BiometricType[]> {
    return [...this.biometrics];
  }

  async authenticate(request: { reason: string; biometricOnly: boolean }): Promise<boolean> {
    this.requests.push(request);
    if (this.answer instanceof Error) {
      throw this.answer;
    }
    return this.answer;
  }
}
