import { afterEach, beforeEach, expect, test } from 'vitest';
import { StorageMessages } from '#/l10n/storage_messages';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { FileSystemError } from '#/platform/files/file_system';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import { CoinType } from '../coins/coin_type';
import { ProfileId } from '../profile/profile_id';
import { ProfilePreferences } from '../profile/profile_preferences';
import { WalletRecord } from '../registry/wallet_record';
import { WalletRegistry } from '../registry/wallet_registry';
import { SecureStorage } from '../storage/secure_storage';
import { StorageLosses } from '../storage/storage_losses';
import { AppLogger } from '../utils/logger';
import { reconcileRegistryAtStartup } from './reconcile_registry_at_startup';
import { walletFileExists } from './wallet_file_exists';

let device: FakeDevice;
let storage: SecureStorage;
let secrets: Map<string, string>;
let log: string[];
/** What the last start has told. */
let told: string[];
/** Whether the owner has entered the PIN when that is told. */
let isOwnerThere: boolean;

beforeEach(() => {
  isOwnerThere = true;
  device = createFakeDevice();
  storage = new SecureStorage(device);
  secrets = device.secretStore.secrets;
  log = [];
  AppLogger.init(({ message }) => log.push(message));
});

afterEach(() => AppLogger.init());

const decoy: ProfileId = '0123456789ab';

function registryOf(profileId: ProfileId): WalletRegistry {
  return new WalletRegistry(new ProfilePreferences(device.preferences, () => profileId));
}

/** Starts the app anew and gives the wallets that are left. */
async function start(profileId: ProfileId = ProfileId.real): Promise<readonly WalletRecord[]> {
  const registry = registryOf(profileId);
  const losses = new StorageLosses(() => isOwnerThere);
  const isListLost = device.preferences.getKeys().size === 0;
  await reconcileRegistryAtStartup({ profileId, registry, storage, device, losses, isListLost });
  told = [];
  for (let loss = losses.first; loss; loss = losses.first) {
    told.push(loss.title);
    losses.markRead(loss);
  }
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

async function register(id: string, displayName = id): Promise<void> {
  await new WalletRegistry(device.preferences).add({ id, coin: CoinType.monero, displayName, createdAt: 1 });
}

function losePreferences(): void {
  device.preferences = createFakeDevice().preferences;
}

const idsOf = (records: readonly WalletRecord[]) => records.map(({ id }) => id);
const { listLost, filesLost, passwordsLost } = StorageMessages;

test('wallets from before the registry are imported once, for the real profile only', async () => {
  await addWallet('primary_bitcoinCash');
  expect(await start(decoy)).toEqual([]);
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
  ['', false, [filesLost.title]],
  ['.keys', true, []],
  ['.keys.copy', true, []],
  ['.corrupt', false, []],
])('a Monero wallet with the file "%s" alone can be opened: %s', async (suffix, isOpenable, losses) => {
  await addWallet('monero_1', suffix);
  await register('monero_1');
  expect([idsOf(await start()), told]).toEqual([['monero_1'], losses]);
  expect(await walletFileExists(device.files, 'monero_1')).toBe(isOpenable);
});

test('a lost list is made anew from what each wallet has, the oldest first, and decoys keep theirs', async () => {
  secrets.set('pin_hash_primary', 'record');
  for (const id of ['zano_20', 'zano_3', 'solana_7', 'verify_1', 'monero_5']) {
    await addWallet(id);
  }
  await device.files.writeText('/support/wallet_zano_20.scan-pending', '1');
  await addWallet('bitcoin_9', null);
  const decoys = JSON.stringify([
    { id: 'monero_5', coin: 'monero', displayName: 'Monero Wallet', createdAt: 5 },
  ]);
  await device.preferences.setString('profile.0123456789ab.wallet_registry_v1', decoys);

  const found = { backupConfirmed: false };
  expect(await start()).toEqual([
    new WalletRecord({
      ...found,
      id: 'zano_3',
      coin: CoinType.zano,
      displayName: 'Zano Wallet',
      createdAt: 3,
    }),
    new WalletRecord({
      ...found,
      id: 'solana_7',
      coin: CoinType.solana,
      displayName: 'Solana Wallet',
      createdAt: 7,
    }),
    new WalletRecord({
      ...found,
      id: 'zano_20',
      coin: CoinType.zano,
      displayName: 'Zano 2',
      createdAt: 20,
      restorePending: true,
    }),
  ]);
  expect(told).toEqual([listLost.title]);
  await start();
  expect(told).toEqual([]);
});

test('of lost lists each profile finds its own wallets again', async () => {
  secrets.set('pin_hash_primary', 'record');
  await addWallet('zano_1');
  await addWallet('zano_2');
  await registryOf(decoy).add({ id: 'zano_2', coin: CoinType.zano, displayName: 'Decoy', createdAt: 2 });
  await start();
  losePreferences();
  expect([idsOf(await start()), told]).toEqual([['zano_1'], [listLost.title]]);
  expect([idsOf(await start(decoy)), told]).toEqual([['zano_2'], [listLost.title]]);
  expect([idsOf(await start()), told]).toEqual([['zano_1'], []]);
});

test('what an interrupted creation left is no wallet, and keeps no PIN', async () => {
  secrets.set('pin_hash_primary', 'record');
  await storage.saveWalletFilePath('zano_1', '/support/wallet_zano_1');
  await device.files.writeText('/support/wallet_zano_1', 'wallet');
  expect([await start(), told]).toEqual([[], []]);
  expect(secrets.has('pin_hash_primary')).toBe(false);
});

test('a first wallet whose creation was interrupted before there was a PIN stays out of the list', async () => {
  await addWallet('zano_1');
  expect([await start(), told]).toEqual([[], []]);
});

test('a wallet keeps its place while a part of it is missing, and comes back as it was when all of it was', async () => {
  secrets.set('pin_hash_primary', 'record');
  await addWallet('monero_1', '.keys');
  await register('monero_1', 'Savings');
  const before = new Map(secrets);
  const path = '/support/wallet_monero_1.keys';

  await device.files.delete(path);
  expect([(await start())[0]?.displayName, told]).toEqual(['Savings', [filesLost.title]]);
  expect(secrets).toEqual(before);

  secrets.clear();
  expect([await start(), told]).toEqual([[], [filesLost.title, passwordsLost.title]]);
  expect(log).toContain('Registry: dropped "monero_1" — no stored credentials.');

  await device.files.writeText(path, 'wallet');
  await start();
  for (const [key, value] of before) {
    secrets.set(key, value);
  }
  expect((await start())[0]?.displayName).toBe('Savings');

  secrets.clear();
  expect([(await start())[0]?.displayName, told]).toEqual(['Savings', [passwordsLost.title]]);
});

test('a loss is for the owner alone, unless the list is gone too and the app asks for no PIN', async () => {
  secrets.set('pin_hash_primary', 'record');
  await addWallet('monero_1', null);
  await register('monero_1');
  isOwnerThere = false;
  expect([idsOf(await start()), told]).toEqual([['monero_1'], []]);
  losePreferences();
  expect([await start(), told]).toEqual([[], [filesLost.title]]);
});

test.each(['EACCES', 'EIO', 'NotFound'])(
  'a folder that can not be read (%s) changes nothing',
  async (code) => {
    await addWallet('monero_1', null);
    await register('monero_1');
    secrets.set('pin_hash_primary', 'record');
    const before = new Map(secrets);
    device.files.fail = (_, path) => new FileSystemError(code, path, 'unreadable');
    expect(idsOf(await start())).toEqual(['monero_1']);
    losePreferences();
    expect(await start()).toEqual([]);
    expect(secrets).toEqual(before);
  },
);

test('a secure storage that can not be read changes nothing', async () => {
  await register('monero_1');
  secrets.set('pin_hash_primary', 'record');
  device.secretStore.fail = () => new SecretStoreError('Damaged');
  expect(idsOf(await start())).toEqual(['monero_1']);
  losePreferences();
  expect(await start()).toEqual([]);
  expect(secrets.get('pin_hash_primary')).toBe('record');
});

test.each<[string, () => Promise<unknown>]>([
  ['a file', () => device.files.writeText('/support/wallet_zano_1.corrupt', 'wallet')],
  ['a password', () => storage.saveWalletPassword('zano_1', 'secret')],
  ['the password of the oldest kind of wallet', () => storage.saveWalletPassword('primary', 'secret')],
])('the PIN stays as long as %s is left, and goes after that', async (_, leave) => {
  await device.preferences.setString('wallet_registry_v1', '[{"id":"monero_1","coi');
  secrets.set('pin_hash_primary', 'record');
  await leave();
  expect(await start()).toEqual([]);
  expect(secrets.get('pin_hash_primary')).toBe('record');

  await device.files.delete('/support/wallet_zano_1.corrupt');
  secrets.delete('wallet_password_zano_1');
  secrets.delete('wallet_password_primary');
  await start(decoy);
  expect(secrets.size).toBe(1);
  await start();
  expect(secrets.size).toBe(0);
});
