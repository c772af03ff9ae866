/*
 * Follows one wallet's order through setting, clearing and cancelling, while a second wallet
 * changes beside it.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { AssetOrderService } from './asset_order_service';

test('each wallet has an order, which its listeners follow', async () => {
  // A key that is the bare prefix names no wallet and must not appear among the ids.
  const preferences = new FakePreferences([['asset_order_', { kind: 'stringList', value: ['x'] }]]);
  const service = new AssetOrderService(preferences);
  await service.setOrder('w1', ['a', 'b']);
  const seen: (readonly string[])[] = [];
  const cancel = service.watchOrder('w1').listen((order) => seen.push(order));
  await service.setOrder('w1', ['b', 'a']);
  await service.setOrder('w2', ['c']);
  expect([...service.walletIdsWithOrder]).toEqual(['w1', 'w2']);
  await service.clearOrder('w1');
  // Finds nothing left to remove, so listeners see a single empty order.
  await service.clearOrder('w1');
  // Lets queued microtasks run, so that values still under way arrive before the check.
  await Promise.resolve();
  expect(seen).toEqual([['a', 'b'], ['b', 'a'], []]);
  expect(service.order('w1')).toEqual([]);
  expect(service.order('w2')).toEqual(['c']);

  cancel();
  await service.setOrder('w1', ['d']);
  await Promise.resolve();
  expect(seen).toHaveLength(3);
});
