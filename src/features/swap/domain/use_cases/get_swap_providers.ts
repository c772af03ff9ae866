/*
 * Returns the repository's `getProviders` promise as it is: the order of the list and any failure
 * are the repository's, and each call asks it again.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { ProviderSwapRepository } from '../provider_swap_repository';
import type { SwapProvider } from '../swap_provider';

export class GetSwapProviders {
  readonly #repository: Pick<ProviderSwapRepository, 'getProviders'>;

  constructor(repository: Pick<ProviderSwapRepository, 'getProviders'>) {
    this.#repository = repository;
  }

  call(): Promise<Result<readonly SwapProvider[]>> {
    return this.#repository.getProviders();
  }
}

export const getSwapProvidersToken = token<GetSwapProviders>('GetSwapProviders');
