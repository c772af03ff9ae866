/*
 * Gets provider quotes for either a fixed amount to send or a fixed amount to receive through one
 * `call`, which picks the repository method from the shape of the parameters.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { ProviderSwapRepository, QuotesOrder, ReceiveQuotesOrder } from '../provider_swap_repository';
import type { ProviderQuote } from '../quotes/provider_quote';

/** With the amount to send or the amount to receive. */
export type GetProviderQuotesParams = QuotesOrder | ReceiveQuotesOrder;

export class GetProviderQuotes {
  readonly #repository: Pick<ProviderSwapRepository, 'getQuotes' | 'getReceiveQuotes'>;

  constructor(repository: Pick<ProviderSwapRepository, 'getQuotes' | 'getReceiveQuotes'>) {
    this.#repository = repository;
  }

  call(params: GetProviderQuotesParams): Promise<Result<readonly ProviderQuote[]>> {
    // The key's presence decides, not its value: an order with `amountTo: undefined` would also go
    // to `getReceiveQuotes`.
    return 'amountTo' in params
      ? this.#repository.getReceiveQuotes(params)
      : this.#repository.getQuotes(params);
  }
}

export const getProviderQuotesToken = token<GetProviderQuotes>('GetProviderQuotes');
