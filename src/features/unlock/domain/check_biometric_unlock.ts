/*
 * Asks the repository whether biometrics can be used and wraps the answer as a success. A switch
 * that can't be read arrives here as false, not as a failure. The params don't affect the answer.
 */
import { ok, type Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { UnlockParams } from './unlock_params';
import type { UnlockRepository } from './unlock_repository';

/** Whether the unlock screen may offer biometrics. */
export class CheckBiometricUnlock {
  readonly #repository: UnlockRepository;

  constructor(repository: UnlockRepository) {
    this.#repository = repository;
  }

  async call(_params: UnlockParams): Promise<Result<boolean>> {
    return ok(await this.#repository.canUseBiometrics());
  }
}

export const checkBiometricUnlockToken = token<CheckBiometricUnlock>('CheckBiometricUnlock');
