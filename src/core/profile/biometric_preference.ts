import { token } from '#/toolkit/locator';
import type { BiometricAuth, BiometricKind } from '../security/biometric_auth';
import type { SecureStorage } from '../storage/secure_storage';

/** Whether the loaded profile may be unlocked with the device's biometric prompt. */
export class BiometricPreference {
  readonly #auth: BiometricAuth;
  readonly #storage: SecureStorage;
  readonly #id: () => string;

  /** `id` gives the id under which the loaded profile keeps its flag. */
  constructor(auth: BiometricAuth, storage: SecureStorage, id: () => string) {
    this.#auth = auth;
    this.#storage = storage;
    this.#id = id;
  }

  isAvailable(): Promise<boolean> {
    return this.#auth.isAvailable();
  }

  kind(): Promise<BiometricKind> {
    return this.#auth.kind();
  }

  isEnabled(): Promise<boolean> {
    return this.#storage.isBiometricEnabled(this.#id());
  }

  /**
   * Asks for a confirmation and answers whether it was given. Only for a session that was opened with the PIN: the
   * prompt can outlast that, so `isStillUnlocked` has the last word.
   */
  async enable(isStillUnlocked: () => boolean = () => true): Promise<boolean> {
    // Another profile may be loaded by the time the person answers.
    const id = this.#id();
    const isConfirmed = (await this.#auth.enrol('Confirm to enable biometric unlock')) && isStillUnlocked();
    if (isConfirmed) {
      await this.#storage.setBiometricEnabled(id, true);
    }
    return isConfirmed;
  }

  disable(): Promise<void> {
    return this.#storage.setBiometricEnabled(this.#id(), false);
  }
}

export const biometricPreferenceToken = token<BiometricPreference>('BiometricPreference');
