import { token } from '#/toolkit/locator';
import type { BiometricAuth, BiometricKind } from '../security/biometric_auth';
import type { SecureStorage } from '../storage/secure_storage';
import type { ProfileVault } from './profile_vault';

/** Where the loaded profile keeps its flag, and who writes it. */
type BiometricFlags = Pick<ProfileVault, 'loadedBiometricKeyId' | 'loadedProfileId' | 'setBiometrics'>;

/** Whether the loaded profile may be unlocked with the device's biometric prompt. */
export class BiometricPreference {
  readonly #auth: BiometricAuth;
  readonly #storage: SecureStorage;
  readonly #vault: BiometricFlags;

  constructor(auth: BiometricAuth, storage: SecureStorage, vault: BiometricFlags) {
    this.#auth = auth;
    this.#storage = storage;
    this.#vault = vault;
  }

  isAvailable(): Promise<boolean> {
    return this.#auth.isAvailable();
  }

  kind(): Promise<BiometricKind> {
    return this.#auth.kind();
  }

  isEnabled(): Promise<boolean> {
    return this.#storage.isBiometricEnabled(this.#vault.loadedBiometricKeyId);
  }

  /**
   * Asks for a confirmation and answers whether it was given. Only for a session that was opened with the PIN: the
   * prompt can outlast that, so `isStillUnlocked` has the last word.
   */
  async enable(isStillUnlocked: () => boolean = () => true): Promise<boolean> {
    // Another profile may be loaded by the time the person answers.
    const id = this.#vault.loadedProfileId;
    const isConfirmed = (await this.#auth.enrol('Confirm to enable biometric unlock')) && isStillUnlocked();
    if (isConfirmed) {
      await this.#vault.setBiometrics(id, true);
    }
    return isConfirmed;
  }

  disable(): Promise<void> {
    return this.#vault.setBiometrics(this.#vault.loadedProfileId, false);
  }
}

export const biometricPreferenceToken = token<BiometricPreference>('BiometricPreference');
