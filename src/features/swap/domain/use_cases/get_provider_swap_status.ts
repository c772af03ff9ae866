/*
 * Asks the repository's `getOrderStatus` once for each call and returns its promise; there is no
 * polling or caching here, so a caller that follows an order has to call again.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { ProviderOrder } from '../orders/provider_order';
import type { OrderQuestion, ProviderSwapRepository } from '../provider_swap_repository';

export class GetProviderSwapStatus {
  readonly #repository: Pick<ProviderSwapRepository, 'getOrderStatus'>;

  constructor(repository: Pick<ProviderSwapRepository, 'getOrderStatus'>) {
    this.#repository = repository;
  }

  call(question: OrderQuestion): Promise<Result<ProviderOrder>> {
    return this.#repository.getOrderStatus(question);
  }
}

export const getProviderSwapStatusToken = token<GetProviderSwapStatus>('GetProviderSwapStatus');
