import { afterEach, beforeEach, expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { FileSystemError } from '#/platform/files/file_system';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import { CoinType } from '../coins/coin_type';
import { WalletRecord } from '../registry/wallet_record';
import { WalletRegistry } from '../registry/wallet_registry';
import { SecureStorage } from '../storage/secure_storage';
import { AppLogger } from '../utils/logger';
import { reconcileRegistryAtStartup } from './reconcile_registry_at_startup';
import { walletFileExists } from './wallet_file_exists';

let device: FakeDevice;
let storage: SecureStorage;
let secrets: Map<string, string>;
let log: string[];

beforeEach(() => {
  device = createFakeDevice();
  storage = new SecureStorage(device);
  secrets = device.secretStore.secrets;
  log = [];
  AppLogger.init(({ message }) => log.push(message));
});

afterEach(() => AppLogger.init());

/** Starts the app anew and gives the wallets that are left. */
async function start({ isRealProfile = true } = {}): Promise<readonly WalletRecord[]> {
  const registry = new WalletRegistry(device.preferences);
  await reconcileRegistryAtStartup({ isRealProfile, registry, storage, files: device.files });
  return registry.all;
}

/** As the app leaves a wallet; `suffix` is that of its only file. */
async function addWallet(id: string, suffix: string | null = ''): Promise<void> {
  await storage.saveWalletPassword(id, 'secret');
  await storage.saveWalletFilePath(id, `/support/wallet_${id}`);
  if (suffix !== null) {
    await device.files.writeText(`/support/wallet_${id}${suffix}`, 'wallet');
  }
}

async function register(id: string): Promise<void> {
  await new WalletRegistry(device.preferences).add({
    id,
    coin: CoinType.monero,
    displayName: id,
    createdAt: 1,
  });
}

const idsOf = (records: readonly WalletRecord[]) => records.map(({ id }) => id);

test('after a reinstall nothing of the old wallets and their PIN is left', async () => {
  await addWallet('primary_zano', null);
  await addWallet('monero_1', null);
  await register('monero_1');
  secrets.set('pin_hash_primary', 'record');
  expect(await start()).toEqual([]);
  expect([...secrets]).toEqual([]);
  expect(log).toContain(
    'Wallet file for "primary_zano" is missing; cleared stale unlock credentials (likely a reinstall). Routing to onboarding.',
  );
  expect(log).toContain('Registry: dropped "monero_1" — no stored credentials.');
});

test('wallets from before the registry are imported once, for the real profile only', async () => {
  await addWallet('primary_bitcoinCash', '.keys');
  expect(await start({ isRealProfile: false })).toEqual([]);
  const imported = new WalletRecord({
    id: 'primary_bitcoinCash',
    coin: CoinType.bitcoinCash,
    displayName: 'Bitcoin Cash Wallet',
    createdAt: 0,
  });
  expect(await start()).toEqual([imported]);
  expect(await start()).toEqual([imported]);
});

test.each([
  ['', true],
  ['.keys', true],
  ['.corrupt', false],
])('a wallet with the file "%s" alone keeps its password', async (suffix, isOpenable) => {
  await addWallet('monero_1', suffix);
  await register('monero_1');
  expect(idsOf(await start())).toEqual(['monero_1']);
  expect(secrets.get('wallet_password_monero_1')).toBe('secret');
  expect(await walletFileExists(device.files, 'monero_1')).toBe(isOpenable);
});

test.each(['EACCES', 'EIO', 'NotFound'])(
  'a folder that can not be read (%s) costs no password, no wallet and no PIN',
  async (code) => {
    await addWallet('monero_1', null);
    await register('monero_1');
    await addWallet('primary_zano', null);
    secrets.set('pin_hash_primary', 'record');
    const before = new Map(secrets);
    device.files.fail = (_, path) => new FileSystemError(code, path, 'unreadable');
    expect(idsOf(await start())).toEqual(['monero_1', 'primary_zano']);
    expect(secrets).toEqual(before);

    device.preferences = createFakeDevice().preferences;
    secrets.delete('wallet_file_primary_zano');
    await start();
    expect(secrets.get('pin_hash_primary')).toBe('record');
  },
);

test('a secure storage that can not be read costs no wallet and no PIN', async () => {
  await addWallet('monero_1');
  await register('monero_1');
  secrets.set('pin_hash_primary', 'record');
  device.secretStore.fail = (operation, key) =>
    operation === 'read' && key.startsWith('wallet_file_')
      ? new SecretStoreError('KeyringUnavailable')
      : null;
  expect(idsOf(await start())).toEqual(['monero_1']);
  expect(log).toContain('Registry: left "monero_1" as it is — secure storage could not be read.');

  device.preferences = createFakeDevice().preferences;
  expect(await start()).toEqual([]);
  expect(secrets.get('pin_hash_primary')).toBe('record');
});

test('a damaged registry counts as one with wallets', async () => {
  await device.preferences.setString('wallet_registry_v1', '[{"id":"monero_1","coi');
  secrets.set('pin_hash_primary', 'record');
  expect(await start()).toEqual([]);
  expect(secrets.get('pin_hash_primary')).toBe('record');
});

test('the PIN of a decoy profile without wallets stays', async () => {
  secrets.set('pin_hash_primary', 'record');
  expect(await start({ isRealProfile: false })).toEqual([]);
  expect(secrets.has('pin_hash_primary')).toBe(true);
});

test('the oldest kind of wallet keeps its password as long as its file is there', async () => {
  await addWallet('primary');
  secrets.set('pin_hash_primary', 'record');
  await start();
  expect(secrets.get('wallet_password_primary')).toBe('secret');
  await device.files.delete('/support/wallet_primary');
  await start();
  expect([...secrets]).toEqual([]);
});
