/*
 * Runs the repository over a bridge whose receive quotes the test supplies, and checks how they
 * become a price or a refusal. The table covers a fitting row, another amount, missed limits, a
 * missing price and an empty answer. The last test checks that an error thrown by the bridge comes
 * back as a failed result.
 */
import { expect, test } from 'vitest';
import { NetworkException } from '#/core/error/exceptions';
import { NetworkFailure } from '#/core/error/failures';
import { ProviderQuote } from '#/features/swap/domain/quotes/provider_quote';
import { PrivatePayPayout } from '../domain/private_pay_payout';
import { PrivatePayRepositoryImpl } from './private_pay_repository_impl';

const usdc = PrivatePayPayout.byKey('USDC:ETH') ?? expect.fail();
const asked = 10_000_000n;

/**
 * Takes a function and not a list, so that a test can also throw from inside the bridge call.
 */
function repositoryOver(answer: () => readonly ProviderQuote[]): PrivatePayRepositoryImpl {
  const never = async () => expect.fail();
  return new PrivatePayRepositoryImpl({
    getQuotes: never,
    createOrder: never,
    getOrderStatus: never,
    getReceiveQuotes: async () => answer(),
  });
}

const offer = { ok: true, amountTo: asked, amountFrom: 100_100n };

// The second case has a fitting row in second place and is refused all the same, since only the
// first row is read. In the fifth, min is 0n, which counts as no limit, so max decides.
test.each<[Partial<ProviderQuote>[], object]>([
  [[offer], { cost: 100_100n, amount: asked }],
  [[{ ...offer, amountTo: asked + 1n }, offer], { refusal: 'unavailable', detail: null }],
  [[{ ...offer, amountFrom: 0n }], { refusal: 'unavailable', message: 'The bridge gave no price.' }],
  [
    [{ min: 50_000n, error: ' Too small ' }],
    { refusal: 'belowMinimum', bound: 50_000n, detail: 'Too small' },
  ],
  [[{ min: 0n, max: 50_000n }], { refusal: 'aboveMaximum', bound: 50_000n }],
  [[{}], { refusal: 'unavailable', message: 'The bridge gave no price.', detail: null }],
  [[], { refusal: 'unavailable', message: 'The bridge does not pay this out right now.' }],
])('%#: %o', async (rows, expected) => {
  const quotes = rows.map((row) => new ProviderQuote({ provider: '', name: '', ok: false, ...row }));
  const result = await repositoryOver(() => quotes).quote(asked, usdc);
  expect(result.ok ? result.value : result.failure).toMatchObject(expected);
});

test('what is thrown becomes a failure', async () => {
  const repository = repositoryOver(() => {
    throw new NetworkException('no route');
  });
  expect(await repository.quote(asked, usdc)).toMatchObject({
    ok: false,
    failure: new NetworkFailure('no route'),
  });
});
