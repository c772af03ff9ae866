/*
 * Checks that a new identity steps past an id that the registry already holds, using a real
 * registry over fake preferences.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../../coins/coin_type';
import { WalletRegistry } from '../../registry/wallet_registry';
import { newWalletIdentity } from './new_wallet_identity';

test('a clock that was set back gives a new wallet no id of an older one', async () => {
  const registry = new WalletRegistry(new FakePreferences());
  // Stands still at 5, so the second call finds `zano_5` taken, counts up once and gets `zano_6`.
  const clock = { now: () => 5 };
  const first = newWalletIdentity(CoinType.zano, registry, clock);
  expect(first).toMatchObject({ walletId: 'zano_5', displayName: 'Zano Wallet', createdAt: 5 });
  await registry.add({ ...first, id: first.walletId });
  expect(newWalletIdentity(CoinType.zano, registry, clock)).toMatchObject({
    walletId: 'zano_6',
    displayName: 'Zano 2',
    createdAt: 6,
  });
});
