import { expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { FileSystemError } from '#/platform/files/file_system';
import { SecureStorage } from '../storage/secure_storage';
import { forgetWalletsOfPreviousInstall } from './forget_wallets_of_previous_install';

/** The keys that are left after a start of an app whose secure storage knows a wallet. */
async function keysLeft(leave: (device: FakeDevice) => unknown): Promise<string[]> {
  const device = createFakeDevice();
  const storage = new SecureStorage(device);
  await storage.saveWalletFilePath('zano_1', '/support/wallet_zano_1');
  await storage.saveWalletPassword('zano_1', 'secret');
  await storage.write('cloud_backup_keyset_v1', 'keys');
  await leave(device);
  await forgetWalletsOfPreviousInstall(storage, device);
  return [...device.secretStore.secrets.keys()];
}

const all = ['wallet_file_zano_1', 'wallet_password_zano_1', 'cloud_backup_keyset_v1'];

test('passwords that outlived everything else are forgotten', async () => {
  expect(await keysLeft(() => {})).toEqual(['cloud_backup_keyset_v1']);
});

test.each<[string, (device: FakeDevice) => unknown]>([
  ['a preference', ({ preferences }) => preferences.setString('locale', 'en')],
  ['a file', ({ files }) => files.writeText('/support/contacts.json', '{}')],
  [
    'the mark of an earlier start',
    (device) => forgetWalletsOfPreviousInstall(new SecureStorage(createFakeDevice()), device),
  ],
  ['a database', ({ files }) => files.writeText('/databases/app.db', '')],
  ['a document', ({ files }) => files.writeText('/documents/backup', '')],
  [
    'a folder that can not be read',
    ({ files }) => {
      files.fail = (_, path) => new FileSystemError('EIO', path, 'unreadable');
    },
  ],
])('beside %s nothing is', async (_, leave) => {
  expect(await keysLeft(leave)).toEqual(all);
});
