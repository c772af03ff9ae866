/*
 * Passes a fiat currency on to the repository and gives back its ramp configuration, success or
 * failure, as it comes, with no caching or checks here.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { RampConfig } from '../ramp_config';
import type { RampRepository } from '../ramp_repository';

export class GetRampConfig {
  readonly #repository: Pick<RampRepository, 'config'>;

  constructor(repository: Pick<RampRepository, 'config'>) {
    this.#repository = repository;
  }

  call(fiat: string): Promise<Result<RampConfig>> {
    return this.#repository.config(fiat);
  }
}

export const getRampConfigToken = token<GetRampConfig>('GetRampConfig');
