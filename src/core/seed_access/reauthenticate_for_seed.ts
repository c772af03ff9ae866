/*
 * Has the repository confirm who is there, by PIN or by biometrics as the params say, and returns
 * its result unchanged. The wallet id plays no part, because the person is checked and not the
 * wallet.
 */
import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { ViewSeedParams } from './view_seed_params';
import type { ViewSeedRepository } from './view_seed_repository';

export class ReauthenticateForSeed {
  readonly #repository: ViewSeedRepository;

  constructor(repository: ViewSeedRepository) {
    this.#repository = repository;
  }

  call({ pin, biometric }: ViewSeedParams): Promise<Result<void>> {
    return this.#repository.reauthenticate(pin, biometric);
  }
}

export const reauthenticateForSeedToken = token<ReauthenticateForSeed>('ReauthenticateForSeed');
