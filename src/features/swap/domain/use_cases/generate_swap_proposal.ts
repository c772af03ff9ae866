/*
 * Guards the repository's `generateProposal`: a quote gets there only when it has not expired by
 * the device's clock and both its amounts are positive; otherwise the call resolves to a
 * `ValidationFailure` that names what is at fault.
 */
import { ValidationFailure } from '#/core/error/failures';
import { fail, type Result } from '#/core/error/result';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { token } from '#/toolkit/locator';
import type { SwapQuote } from '../native/swap_quote';
import type { SwapProposal, SwapRepository } from '../native/swap_repository';

export interface GenerateSwapProposalParams {
  readonly quote: SwapQuote;
}

export class GenerateSwapProposal {
  readonly #repository: Pick<SwapRepository, 'generateProposal'>;
  readonly #clock: DeviceClock;

  constructor(repository: Pick<SwapRepository, 'generateProposal'>, clock: DeviceClock) {
    this.#repository = repository;
    this.#clock = clock;
  }

  async call({ quote }: GenerateSwapProposalParams): Promise<Result<SwapProposal>> {
    // Expiry is tested first, so a quote that is both stale and empty asks for a new quote rather
    // than another amount.
    if (quote.isExpired(this.#clock.now())) {
      return fail(new ValidationFailure('Swap quote has expired; fetch a new quote', 'quote'));
    }
    if (quote.sendAmount <= 0n || quote.receiveAmount <= 0n) {
      return fail(new ValidationFailure('Swap amounts must be greater than zero', 'amount'));
    }
    return this.#repository.generateProposal(quote);
  }
}

export const generateSwapProposalToken = token<GenerateSwapProposal>('GenerateSwapProposal');
