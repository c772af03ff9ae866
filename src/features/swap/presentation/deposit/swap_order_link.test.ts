import { afterEach, expect, test, vi } from 'vitest';
import { Env } from '#/config/env';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { ProviderOrder } from '../../domain/orders/provider_order';
import { swapOrderLink } from './swap_order_link';

const order = new ProviderOrder({ provider: 'swift', id: '1', status: 'success', payoutHash: 'ab12' });
const asset = (key: string) => CuratedSwapAssets.byKey(key) ?? expect.fail(key);

afterEach(() => vi.restoreAllMocks());

test.each([
  ['https://orders.test/1', 'https://orders.test/1'],
  ['javascript:alert(1)', null],
  ['not a link', null],
  ['https://orders.invalid/1', null],
])('the provider’s own link "%s" leads to %s', (explorerUrl, link) => {
  expect(swapOrderLink(order.copyWith({ explorerUrl }), asset('BTC:BTC'))).toBe(link);
});

test('without one the payout is looked up on its chain, if that has an explorer', () => {
  expect(swapOrderLink(order, asset('BTC:BTC'))).toBeNull();
  vi.spyOn(Env, 'optional').mockReturnValue('btc.test');
  expect(swapOrderLink(order, asset('BTC:BTC'))).toBe('https://btc.test/tx/ab12');
  expect(swapOrderLink(order, asset('LTC:LTC'))).toBeNull();
  expect(swapOrderLink(order.copyWith({ status: 'refunded' }), asset('BTC:BTC'))).toBeNull();
});
