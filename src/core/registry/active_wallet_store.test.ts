/*
 * Runs the store against a real registry and fake preferences, starting from stored strings and
 * checking which wallet id comes out. The tests cover the fallbacks at construction, ids that hold
 * for one run only, and what `reconcile` picks once the open wallet is gone. They look at the id
 * in memory and at the stored keys separately, since the two may differ on purpose.
 */
import { expect, test, vi } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { ActiveWalletStore } from './active_wallet_store';
import { WalletRecord } from './wallet_record';
import { WalletRegistry } from './wallet_registry';

function setUp(stored: Record<string, string> = {}) {
  const ids = ['zano_1', 'primary_monero', 'monero_3'];
  const wallets = ids.map((id) => {
    const coin = id.includes('monero') ? CoinType.monero : CoinType.zano;
    return new WalletRecord({ id, coin, displayName: id, createdAt: 0 });
  });
  const entries = Object.entries({ wallet_registry_v1: JSON.stringify(wallets), ...stored });
  const preferences = new FakePreferences(entries.map(([key, value]) => [key, { kind: 'string', value }]));
  const registry = new WalletRegistry(preferences);
  return { preferences, registry, store: new ActiveWalletStore(preferences, registry) };
}

// In the third row a stored id keeps `active_coin` from being read, although its wallet is gone,
// so the registry's first wallet opens. In the fourth no id is stored, and `monero` leads to
// `primary_monero`.
test.each([
  [{ active_wallet_id: 'monero_3', previous_active_wallet_id: 'primary_monero' }, 'monero_3'],
  [{ active_wallet_id: 'deleted', previous_active_wallet_id: 'monero_3', active_coin: 'monero' }, 'monero_3'],
  [{ active_wallet_id: 'deleted', active_coin: 'monero' }, 'zano_1'],
  [{ active_coin: 'monero' }, 'primary_monero'],
  [{ active_coin: 'bitcoin' }, 'zano_1'],
  [{ wallet_registry_v1: '[]', active_wallet_id: 'deleted' }, null],
])('%j opens %s', (stored, expected) => {
  expect(setUp(stored).store.activeWalletId).toBe(expected);
});

test('a wallet that was open for this run only is never remembered', async () => {
  const { preferences, store } = setUp({ active_wallet_id: 'zano_1' });
  const listener = vi.fn();
  store.addListener(listener);
  store.writeForSession('primary_monero');
  expect([store.activeWalletId, store.currentCoin]).toEqual(['primary_monero', CoinType.monero]);
  expect(preferences.getString('active_wallet_id')).toBe('zano_1');
  await store.write('monero_3');
  expect(preferences.getString('active_wallet_id')).toBe('monero_3');
  // The previous id comes from the preferences, not from `primary_monero`, which was active just
  // before.
  expect(preferences.getString('previous_active_wallet_id')).toBe('zano_1');

  store.writeForSession('primary_monero');
  expect(store.reconcile()).toBe('monero_3');
  store.writeForSession('primary_monero');
  await store.clear();
  expect([store.activeWalletId, preferences.getString('active_wallet_id')]).toEqual([null, 'monero_3']);
  // Three session writes, one stored write and one `clear` notify; `reconcile` changes the id
  // without notifying.
  expect(listener).toHaveBeenCalledTimes(5);

  // The first `clear` ended the session-only state, so this one removes the stored id.
  await store.clear();
  expect(preferences.containsKey('active_wallet_id')).toBe(false);
});

test('the wallet that is written again stays, and so does the one before it', async () => {
  const { preferences, registry, store } = setUp({ active_wallet_id: 'zano_1' });
  await store.write('monero_3');
  // Writing the same id again must not store it as its own predecessor.
  await store.write('monero_3');
  expect(preferences.getString('previous_active_wallet_id')).toBe('zano_1');
  expect(store.reconcile()).toBe('monero_3');
  await registry.remove('monero_3');
  expect(store.currentCoin).toBeNull();
  expect(store.reconcile()).toBe('zano_1');
});
