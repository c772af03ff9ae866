import { type BiometricType, type LocalAuth, LocalAuthError } from './local_auth';

export class FakeLocalAuth implements LocalAuth {
  /** What the device can read; none makes it unsupported. */
  biometrics: BiometricType[] = ['fingerprint'];
  canAskForBiometricOnly = true;
  isEnrolled = false;
  /** The person's answer to the next prompts. An error is thrown, as by a device that can't ask. */
  answer: boolean | Error = true;
  readonly requests: Array<{ readonly reason: string; readonly biometricOnly?: boolean }> = [];

  async isDeviceSupported(): Promise<boolean> {
    return this.biometrics.length > 0;
  }

  async canCheckBiometrics(): Promise<boolean> {
    return this.biometrics.length > 0;
  }

  async availableBiometrics(): Promise<BiometricType[]> {
    return [...this.biometrics];
  }

  async enrol(request: { reason: string }): Promise<boolean> {
    const confirmed = this.#ask(request);
    this.isEnrolled ||= confirmed;
    return confirmed;
  }

  async authenticate(request: { reason: string; biometricOnly: boolean }): Promise<boolean> {
    if (!this.isEnrolled || (request.biometricOnly && !this.canAskForBiometricOnly)) {
      throw new LocalAuthError('The device can not ask.');
    }
    return this.#ask(request);
  }

  #ask(request: { reason: string; biometricOnly?: boolean }): boolean {
    this.requests.push(request);
    if (this.answer instanceof Error) {
      throw this.answer;
    }
    return this.answer;
  }
}
