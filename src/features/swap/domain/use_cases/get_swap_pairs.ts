/*
 * Passes on the graph of swap pairs from the repository's `getPairs`, with any failure inside the
 * `Result`; it holds no graph of its own.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { SwapPairGraph } from '../native/swap_pair_graph';
import type { SwapRepository } from '../native/swap_repository';

export class GetSwapPairs {
  readonly #repository: Pick<SwapRepository, 'getPairs'>;

  constructor(repository: Pick<SwapRepository, 'getPairs'>) {
    this.#repository = repository;
  }

  call(): Promise<Result<SwapPairGraph>> {
    return this.#repository.getPairs();
  }
}

export const getSwapPairsToken = token<GetSwapPairs>('GetSwapPairs');
