/*
 * Asks the repository's `getCurrencies` at each call and passes on its list of assets; nothing is
 * filtered, sorted or kept here, so such steps belong to the repository or the caller.
 */
import type { Result } from '#/core/error/result';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { token } from '#/toolkit/locator';
import type { ProviderSwapRepository } from '../provider_swap_repository';

export class GetSwapCurrencies {
  readonly #repository: Pick<ProviderSwapRepository, 'getCurrencies'>;

  constructor(repository: Pick<ProviderSwapRepository, 'getCurrencies'>) {
    this.#repository = repository;
  }

  call(): Promise<Result<readonly SwapAsset[]>> {
    return this.#repository.getCurrencies();
  }
}

export const getSwapCurrenciesToken = token<GetSwapCurrencies>('GetSwapCurrencies');
