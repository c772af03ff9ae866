/*
 * Forwards a new order to the repository's `createOrder` and returns that promise untouched: the
 * order is not checked here and a failure is not reworded, so callers see just what the repository
 * answers.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { ProviderOrder } from '../orders/provider_order';
import type { NewProviderOrder, ProviderSwapRepository } from '../provider_swap_repository';

export class CreateProviderSwap {
  readonly #repository: Pick<ProviderSwapRepository, 'createOrder'>;

  constructor(repository: Pick<ProviderSwapRepository, 'createOrder'>) {
    this.#repository = repository;
  }

  call(order: NewProviderOrder): Promise<Result<ProviderOrder>> {
    return this.#repository.createOrder(order);
  }
}

export const createProviderSwapToken = token<CreateProviderSwap>('CreateProviderSwap');
