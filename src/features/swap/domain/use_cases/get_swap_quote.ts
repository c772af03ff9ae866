/*
 * Asks the repository for a quote on a pair, but only for a positive amount; zero and negative
 * amounts resolve to a `ValidationFailure` on the field 'amount'.
 */
import { ValidationFailure } from '#/core/error/failures';
import { fail, type Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { SwapPair } from '../native/swap_pair';
import type { SwapQuote } from '../native/swap_quote';
import type { SwapRepository } from '../native/swap_repository';

export interface GetSwapQuoteParams {
  readonly pair: SwapPair;
  /** Of `pair.from`. */
  readonly amount: bigint;
}

export class GetSwapQuote {
  readonly #repository: Pick<SwapRepository, 'getQuote'>;

  constructor(repository: Pick<SwapRepository, 'getQuote'>) {
    this.#repository = repository;
  }

  async call({ amount, pair }: GetSwapQuoteParams): Promise<Result<SwapQuote>> {
    // 0n is refused and 1n, the smallest unit, goes through. The refusal is a resolved `Result`
    // and not a throw, so callers handle it like a failure of the repository.
    return amount > 0n
      ? this.#repository.getQuote(amount, pair)
      : fail(new ValidationFailure('Amount must be greater than zero', 'amount'));
  }
}

export const getSwapQuoteToken = token<GetSwapQuote>('GetSwapQuote');
