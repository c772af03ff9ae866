/*
 * Checks that only the latest target is handed over, once, and that a profile reset drops it.
 */
import { expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { PendingSendTarget } from './pending_send_target';

test('a target is handed over once, and not to another profile', async () => {
  const pending = new PendingSendTarget();
  const listener = vi.fn();
  pending.addListener(listener);
  pending.set('first', CoinType.zano, { memo: 'rent' });
  // Replaces the first target whole, so its memo is gone too.
  pending.set('second', CoinType.bitcoin, { amount: '0.5' });
  expect(pending.take()).toMatchObject({
    address: 'second',
    coin: CoinType.bitcoin,
    amount: '0.5',
    memo: null,
    references: [],
  });
  expect(pending.take()).toBeNull();
  // One call for each set; take notifies nobody.
  expect(listener).toHaveBeenCalledTimes(2);

  pending.set('third', null);
  await pending.resetForProfile();
  expect(pending.take()).toBeNull();
});
