import { afterEach, expect, test } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { writeKeystoreAtomically } from '../keystore/keystore_file';
import { AppLogger } from '../utils/logger';
import { deleteWalletFiles } from './delete_wallet_files';

afterEach(() => AppLogger.init());

test('all files of the wallet go, and only those; one that resists is logged', async () => {
  const { files } = createFakeDevice();
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  await deleteWalletFiles(files, '/support/wallet_zano_1');
  expect(lines).toEqual([]);

  const names = ['', '.keys', '.bdk.sqlite-wal', '.bdk.sqlite.new', '.sol.json.tmp', '2', '2.keys'];
  for (const name of names) {
    await files.writeText(`/support/wallet_zano_1${name}`, 'text');
  }
  await files.makeFolder('/support/wallet_zano_1.bdk.sqlite.lock');
  files.fail = (operation, path) =>
    operation === 'delete' && path.endsWith('.keys') ? new Error('locked') : null;
  await deleteWalletFiles(files, '/support/wallet_zano_1');
  expect((await files.list('/support')).map(({ name }) => name)).toEqual([
    'wallet_zano_1.keys',
    'wallet_zano_12',
    'wallet_zano_12.keys',
  ]);
  expect(lines).toEqual([
    'deleteWalletFiles: could not delete "/support/wallet_zano_1.keys" (Error: locked)',
  ]);
});

test('a key file that is being written does not outlive its wallet', async () => {
  const { files } = createFakeDevice();
  const path = '/support/wallet_bitcoin_1';
  await Promise.all([writeKeystoreAtomically(files, path, 'seed'), deleteWalletFiles(files, path)]);
  expect(await files.list('/support')).toEqual([]);
});
