/*
 * Takes the index store through the states of the secure storage: nothing kept, an index written
 * and read back, a failing store and texts that are no index.
 */
import { expect, test } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import { SecureStorageUnavailableException } from '../error/exceptions';
import { SecureStorage } from '../storage/secure_storage';
import { ProfileIndex } from './profile_index';
import { ProfileIndexStore } from './profile_index_store';

test('only an unreadable store is an error: nothing and nonsense read as the initial index', async () => {
  const device = createFakeDevice();
  const store = new ProfileIndexStore(new SecureStorage(device));
  expect(await store.read()).toBe(ProfileIndex.initial);
  const index = ProfileIndex.initial.withChild('0123456789ab', 'real', 1);
  await store.write(index);
  expect(await store.read()).toEqual(index);

  await store.write(index.without('0123456789ab'));
  // Without its only decoy the index equals the initial one, so `write` deletes the entry instead
  // of storing it.
  expect([...device.secretStore.secrets.keys()]).toEqual([]);

  device.secretStore.fail = () => new SecretStoreError('KeyringUnavailable');
  await expect(store.read()).rejects.toThrow(SecureStorageUnavailableException);
  device.secretStore.fail = () => null;

  // Broken JSON and JSON that is no object end alike: they must not throw, as the failing store
  // above does.
  for (const text of ['', '{"v":1,', 'null', '7']) {
    device.secretStore.secrets.set('profiles_v1', text);
    expect(await store.read()).toBe(ProfileIndex.initial);
  }
});
