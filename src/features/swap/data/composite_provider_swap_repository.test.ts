/*
 * Tests how the composite joins outside providers and the bridge: the order of quotes, what
 * happens when one side fails, where orders go and what the swap flag turns off. Both sides are
 * small fakes that read shared variables, set anew before each test and changed by single tests.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FeatureFlags } from '#/config/feature_flags';
import { ServerException } from '#/core/error/exceptions';
import { NetworkFailure, ServerFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import type { BridgeSwaps, NewBridgeOrder } from '../domain/bridge_swaps';
import { ProviderOrder } from '../domain/orders/provider_order';
import type { ProviderSwapRepository } from '../domain/provider_swap_repository';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import { bridgeProviderId } from '../domain/swap_provider';
import { CompositeProviderSwapRepository } from './composite_provider_swap_repository';

const sides = { from: knownAsset('TDUSD:ZANO'), to: knownAsset('USDC:ETH') };
/**
 * The payout comes before the cost, so `quoteOf('swift', 5n, 9n)` pays out 5 and costs 9.
 */
const quoteOf = (provider: string, amountTo: bigint, amountFrom: bigint) =>
  new ProviderQuote({ provider, name: provider, ok: true, amountTo, amountFrom });
const orderOf = (provider: string) => new ProviderOrder({ provider, id: '1', status: 'waiting' });
const offline = fail(new NetworkFailure('Could not reach the swap service'));

let outside: Result<readonly ProviderQuote[]>;
let bridge: () => readonly ProviderQuote[];
let orders: NewBridgeOrder[];
let repository: CompositeProviderSwapRepository;
beforeEach(() => {
  // The best payout also has the highest cost, so sorting by the wrong one of the two can't pass
  // unnoticed.
  outside = ok([quoteOf('swift', 5n, 9n), quoteOf('slow', 3n, 7n)]);
  // Lies between the two providers in payout and in cost, so the bridge's quote has to be sorted
  // in, not just added at an end.
  bridge = () => [quoteOf(bridgeProviderId, 4n, 8n)];
  orders = [];
  // Reads `outside` when called, so a test can replace it after the repository is built.
  const answers = async () => outside;
  // Holds just the methods that these tests reach; the cast further down hides that the rest are
  // absent.
  const proxy: Partial<ProviderSwapRepository> = {
    getQuotes: answers,
    getReceiveQuotes: answers,
    createOrder: async () => ok(orderOf('swift')),
  };
  const dollars: BridgeSwaps = {
    getQuotes: async () => bridge(),
    getReceiveQuotes: async () => bridge(),
    getOrderStatus: async () => {
      throw new ServerException('gone', 404);
    },
    createOrder: async (order) => {
      // Recorded so that tests can see what reached the bridge, and that nothing did.
      orders.push(order);
      return orderOf(bridgeProviderId);
    },
  };
  repository = new CompositeProviderSwapRepository(proxy as ProviderSwapRepository, dollars);
});
// The last test replaces the getter of a shared flag, which would otherwise stay off for whatever
// runs after it.
afterEach(() => vi.restoreAllMocks());

const broken = () => {
  throw new Error('bridge');
};

// Payouts of 5, 4 and 3 put swift first, then the bridge, then slow. Costs of 7, 8 and 9 turn that
// round. With one side failing, the quotes of the other must still come through.
test.each([
  ['both', () => {}, ['swift', bridgeProviderId, 'slow'], ['slow', bridgeProviderId, 'swift']],
  ['the bridge alone', () => (outside = offline), [bridgeProviderId], [bridgeProviderId]],
  ['the providers alone', () => (bridge = broken), ['swift', 'slow'], ['slow', 'swift']],
])('quotes of %s, the best one first', async (_, prepare, byPayout, byCost) => {
  prepare();
  // Gives false for a failed result, which matches none of the expected lists.
  const providersOf = (quotes: Result<readonly ProviderQuote[]>) =>
    quotes.ok && quotes.value.map(({ provider }) => provider);
  const quotes = await repository.getQuotes({ ...sides, amount: 1n, rateType: 'float' });
  const receiveQuotes = await repository.getReceiveQuotes({ ...sides, amountTo: 1n, rateType: 'float' });
  expect([providersOf(quotes), providersOf(receiveQuotes)]).toEqual([byPayout, byCost]);
});

test('when nobody has one, the providers’ failure is told', async () => {
  // With no quotes on either side, the result must be the providers' failure and not an empty
  // success.
  [outside, bridge] = [offline, broken];
  expect(await repository.getQuotes({ ...sides, amount: 1n, rateType: 'float' })).toEqual(offline);
});

test('an order goes to the one who made the quote', async () => {
  const order = { ...sides, amount: 5n, amountTo: 7n, withdrawalAddress: '0x1' };
  expect(await repository.createOrder({ ...order, provider: 'swift' })).toEqual(ok(orderOf('swift')));
  // An order for an outside provider must not reach the bridge as well.
  expect(orders).toEqual([]);
  await repository.createOrder({ ...order, provider: bridgeProviderId, rateType: 'fixed' });
  await repository.createOrder({ ...order, provider: bridgeProviderId, rateType: 'Float' });
  // The fixed order keeps its 7, while the floating one loses it. The capital in 'Float' shows
  // that case doesn't matter.
  expect(orders.map(({ amountTo }) => amountTo)).toEqual([7n, null]);
  // The fake bridge throws, yet the caller gets a failure with the same message and status code.
  expect(await repository.getOrderStatus({ ...sides, provider: bridgeProviderId, id: '1' })).toEqual(
    fail(new ServerFailure('gone', 404)),
  );
});

test('where swaps are not allowed, the bridge is left alone', async () => {
  vi.spyOn(FeatureFlags, 'enableSwap', 'get').mockReturnValue(false);
  bridge = () => expect.fail('asked');
  expect(await repository.getQuotes({ ...sides, amount: 1n, rateType: 'float' })).toMatchObject({
    value: [{ provider: 'swift' }, { provider: 'slow' }],
  });
  const order = { ...sides, amount: 5n, withdrawalAddress: '0x1', provider: bridgeProviderId };
  // The refusal comes back as a failure, not as an exception, and the check below shows that the
  // bridge got no order.
  expect(await repository.createOrder(order)).toMatchObject({
    failure: { message: 'This swap is not available in this version.' },
  });
  expect(orders).toEqual([]);
});
