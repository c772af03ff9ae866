import { expect, test } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { ProfileVault } from '../profile/profile_vault';
import { PinHasher } from '../security/pin_hasher';
import { SecureStorage } from '../storage/secure_storage';
import { DuressUpgrade } from './duress_upgrade';

test('the old decoy wallet goes with all that belongs to it, in one start or in several', async () => {
  const device = createFakeDevice();
  const { files, preferences } = device;
  const { secrets } = device.secretStore;
  const storage = new SecureStorage(device);
  const hasher = new PinHasher();
  const purged: string[] = [];
  let swapHistoryError: Error | null = new Error('damaged');
  const clearSwapHistory = async (walletId: string) => {
    if (swapHistoryError) {
      throw swapHistoryError;
    }
    purged.push(walletId);
  };
  const upgrade = new DuressUpgrade({
    files,
    preferences,
    storage,
    vault: ProfileVault.standalone(hasher, storage),
    purges: [clearSwapHistory],
  });

  secrets.set('wallet_password_zano_1', 'secret').set('pin_hash_primary', await hasher.hash('111111'));
  for (const key of ['pin_hash_decoy', 'wallet_password_decoy', 'distress_linked_primary_bitcoinCash']) {
    secrets.set(key, 'old');
  }
  await files.writeText('/support/wallet_decoy.keys', 'keys');
  await files.writeText('/support/wallet_zano_1', 'wallet');

  expect([await upgrade.run(), upgrade.isDone]).toEqual([false, false]);
  swapHistoryError = null;
  expect([await upgrade.run(), upgrade.isDone]).toEqual([true, true]);
  expect(purged).toEqual(['decoy']);
  expect([...secrets.keys()]).toEqual([
    'wallet_password_zano_1',
    'pin_hash_primary',
    'pin_hash_s1',
    'pin_hash_s2',
  ]);
  expect(await files.list('/support')).toEqual([{ name: 'wallet_zano_1', kind: 'file' }]);

  device.secretStore.fail = () => new Error('touched');
  expect(await upgrade.run()).toBe(true);
});
