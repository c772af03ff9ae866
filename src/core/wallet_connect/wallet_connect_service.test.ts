/*
 * Runs the service on fake preferences that hold three sessions, two of them of wallet `a`, and
 * checks what `forgetWallet` leaves. While wallets remain, it drops the sessions of the one named;
 * with none left, it clears both session entries, and `isDecoy` settles whether the started mark
 * goes too. The assertions read the raw stored text and the key list, so they also fix the JSON's
 * form and that emptied entries vanish as keys.
 */
import { expect, test } from 'vitest';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { WalletConnectService } from './wallet_connect_service';

const binding = (walletId: string) => ({ account: { walletId, address: `${walletId}-address` } });

async function newService({ wallets, isDecoy = false }: { wallets: number; isDecoy?: boolean }) {
  const preferences = new FakePreferences();
  await preferences.setString(
    'walletconnect_bindings_v1',
    JSON.stringify({ first: binding('a'), second: binding('b'), third: binding('a') }),
  );
  await preferences.setStringList('walletconnect_by_link_v1', ['first', 'second']);
  await preferences.setString('walletconnect_started_v1', 'yes');
  const service = new WalletConnectService({
    preferences,
    // Fixed for the service's life, since forgetting a wallet doesn't lower the count. In the
    // first test both calls therefore take the path for remaining wallets.
    hasWallets: () => wallets > 0,
    isDecoy: () => isDecoy,
  });
  return { preferences, service };
}

test('a deleted wallet takes its own sessions along, and the last one of them all that is stored', async () => {
  const { preferences, service } = await newService({ wallets: 1 });
  await service.forgetWallet('a');
  expect(preferences.getString('walletconnect_bindings_v1')).toBe(JSON.stringify({ second: binding('b') }));
  expect(preferences.getStringList('walletconnect_by_link_v1')).toEqual(['second']);

  await service.forgetWallet('b');
  // The last session takes both entries with it instead of leaving `{}` and `[]`. The started mark
  // stays, as `hasWallets` is still true.
  expect([...preferences.getKeys()]).toEqual(['walletconnect_started_v1']);
});

test.each([
  ['the real profile: nothing stays', false, []],
  ["a decoy: the device's own mark stays", true, ['walletconnect_started_v1']],
])('the last wallet of %s', async (_, isDecoy, kept) => {
  const { preferences, service } = await newService({ wallets: 0, isDecoy });
  await service.forgetWallet('a');
  expect([...preferences.getKeys()]).toEqual(kept);
});

test('damaged bindings keep no wallet from being deleted', async () => {
  const { preferences, service } = await newService({ wallets: 1 });
  await preferences.setString('walletconnect_bindings_v1', '{"first":{"account":7}}');
  await service.forgetWallet('a');
  // The 7 is no binding, so the sessions read as none, no topic is found for `a`, and nothing is
  // written over the damaged text.
  expect(preferences.getString('walletconnect_bindings_v1')).toBe('{"first":{"account":7}}');
});
