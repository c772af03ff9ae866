/*
 * Checks that the order names each chain once and is read from the preferences anew at each
 * access.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { CoinOrderService } from './coin_order_service';

test('every chain has one place, whatever is stored', async () => {
  const preferences = new FakePreferences();
  const service = new CoinOrderService(preferences);
  const namesOf = () => service.order.map(({ name }) => name).join(' ');
  expect(namesOf()).toBe('bitcoin ethereum solana tron bitcoinCash zcash monero zano');
  // No chain is called dogecoin, so it is dropped; the set swallows the second zano, and the other
  // seven follow in default order.
  await preferences.setStringList('coin_order', ['zano', 'dogecoin', 'zano']);
  expect(namesOf()).toBe('zano bitcoin ethereum solana tron bitcoinCash zcash monero');
  await service.setOrder([CoinType.tron, CoinType.monero]);
  expect(namesOf()).toBe('tron monero bitcoin ethereum solana bitcoinCash zcash zano');
});
