/*
 * Hands a swap unchanged to the repository's `acceptSwap` and returns that same promise, a null
 * answer included; the token is the key under which the container registers the class.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { SwapRepository, SwapResult, SwapToAccept } from '../native/swap_repository';

/** See `SwapRepository.acceptSwap`. */
export class AcceptSwap {
  readonly #repository: Pick<SwapRepository, 'acceptSwap'>;

  constructor(repository: Pick<SwapRepository, 'acceptSwap'>) {
    this.#repository = repository;
  }

  call(swap: SwapToAccept): Promise<Result<SwapResult> | null> {
    return this.#repository.acceptSwap(swap);
  }
}

export const acceptSwapToken = token<AcceptSwap>('AcceptSwap');
