/*
 * Hands on the repository's answer about the kind of biometrics. It comes without a `Result`, so a
 * rejected promise reaches the caller as it is.
 */
import type { BiometricKind } from '#/core/security/biometric_auth';
import { token } from '#/toolkit/locator';
import type { UnlockRepository } from './unlock_repository';

export class GetBiometricKind {
  readonly #repository: UnlockRepository;

  constructor(repository: UnlockRepository) {
    this.#repository = repository;
  }

  call(): Promise<BiometricKind> {
    return this.#repository.biometricKind();
  }
}

export const getBiometricKindToken = token<GetBiometricKind>('GetBiometricKind');
