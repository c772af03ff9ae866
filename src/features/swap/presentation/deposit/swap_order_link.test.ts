/*
 * Pins both sources of an order's link: the provider's own address, which must be a web page, and
 * the payout's page on a block explorer.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { knownAsset } from '#/core/swaps/testing/known_asset';
import { ProviderOrder } from '../../domain/orders/provider_order';
import { swapOrderLink } from './swap_order_link';

/**
 * Has a payout hash and a successful status but no link of its own, so it reaches the explorer
 * lookup unless a test adds a link.
 */
const order = new ProviderOrder({ provider: 'swift', id: '1', status: 'success', payoutHash: 'ab12' });

afterEach(() => vi.restoreAllMocks());

test.each([
  ['https://orders.test/1', 'https://orders.test/1'],
  ['javascript:alert(1)', null],
  ['not a link', null],
  ['https://orders.invalid/1', null],
])('the provider’s own link "%s" leads to %s', (explorerUrl, link) => {
  expect(swapOrderLink(order.copyWith({ explorerUrl }), knownAsset('BTC:BTC'))).toBe(link);
});

// The same order gives null before the setting is mocked and a link after it. With status
// 'refunded' the hash alone is not enough.
test('without one the payout is looked up on its chain, if that has an explorer', () => {
  expect(swapOrderLink(order, knownAsset('BTC:BTC'))).toBeNull();
  vi.spyOn(Env, 'optional').mockReturnValue('btc.test');
  expect(swapOrderLink(order, knownAsset('BTC:BTC'))).toBe('https://btc.test/tx/ab12');
  expect(swapOrderLink(order, knownAsset('LTC:LTC'))).toBeNull();
  expect(swapOrderLink(order.copyWith({ status: 'refunded' }), knownAsset('BTC:BTC'))).toBeNull();
});
