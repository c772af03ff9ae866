/*
 * Checks that an expired quote or one with a bad amount ends in a failure with the right message,
 * and that the repository is not asked: its fake fails the test when called.
 */
import { expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { fail } from '#/core/error/result';
import { SwapPair } from '../native/swap_pair';
import { SwapQuote } from '../native/swap_quote';
import { GenerateSwapProposal } from './generate_swap_proposal';

const quote = new SwapQuote({
  pair: new SwapPair({ from: VerifiedAssets.zano, to: VerifiedAssets.tdUsd }),
  sendAmount: 1n,
  receiveAmount: 1n,
  counterpartyAddress: 'Zx',
  expiresAt: 10,
  offerId: 'a',
});

// The quote expires at 10: a clock at 10 already counts as expired, 9 does not. The first case
// breaks both rules and so fixes their order, expiry first.
test.each([
  [{ receiveAmount: 0n }, 10, 'Swap quote has expired; fetch a new quote'],
  [{ receiveAmount: 0n }, 9, 'Swap amounts must be greater than zero'],
  [{ sendAmount: -1n }, 9, 'Swap amounts must be greater than zero'],
])('nothing is signed for %o at %i', async (changes, now, words) => {
  const repository = { generateProposal: () => expect.fail('asked') };
  const clock = { now: () => now, elapsed: () => now };
  const generate = new GenerateSwapProposal(repository, clock);
  const result = await generate.call({ quote: quote.copyWith(changes) });
  expect(result).toEqual(fail(expect.objectContaining({ message: words })));
});
