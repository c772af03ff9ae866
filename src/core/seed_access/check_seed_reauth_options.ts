/*
 * Asks the repository whether biometrics can be used and wraps the answer as a success. "No" is
 * therefore a value and not a failure, and an error that the repository throws passes through.
 */
import { token } from '#/toolkit/locator';
import { ok, type Result } from '../error/result';
import type { ViewSeedParams } from './view_seed_params';
import type { ViewSeedRepository } from './view_seed_repository';

/** Whether biometrics may be offered in place of the PIN. */
export class CheckSeedReauthOptions {
  readonly #repository: ViewSeedRepository;

  constructor(repository: ViewSeedRepository) {
    this.#repository = repository;
  }

  /**
   * The answer depends on the loaded profile and the device, not on the wallet, so the params go
   * unused.
   */
  async call(_params: ViewSeedParams): Promise<Result<boolean>> {
    return ok(await this.#repository.canUseBiometrics());
  }
}

export const checkSeedReauthOptionsToken = token<CheckSeedReauthOptions>('CheckSeedReauthOptions');
