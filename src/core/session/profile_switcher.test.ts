/*
 * Checks in which order a change of profile runs, what it waits for and what makes it refuse. The
 * switcher gets callbacks that record steps in a shared list or return promises which a test can
 * hold back. The earlier tests use small stubs for the services; the last one wires real stores to
 * a fake device, to see that late answers of one profile's wallet stay out of the other.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { CoinType } from '../coins/coin_type';
import { AppDatabase } from '../database/app_database';
import { TxCacheDataSource } from '../database/tx_cache_data_source';
import { ActiveProfile } from '../profile/active_profile';
import { ProfileIndexStore } from '../profile/profile_index_store';
import { ProfilePaths } from '../profile/profile_paths';
import { ProfilePreferences } from '../profile/profile_preferences';
import { ProfileVault } from '../profile/profile_vault';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { ActiveWalletStore } from '../registry/active_wallet_store';
import { WalletAddressCacher } from '../registry/wallet_address_cacher';
import { WalletRegistry } from '../registry/wallet_registry';
import { PinHasher } from '../security/pin_hasher';
import { SecureStorage } from '../storage/secure_storage';
import { AppLogger } from '../utils/logger';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { WalletTransfer } from '../wallet/wallet_transfer';
import { ProfileSwitcher } from './profile_switcher';
import { ProfileUnlock } from './profile_unlock';
import { WalletSessionManager } from './wallet_session_manager';

const decoy = '0123456789ab';
const innerDecoy = 'ba9876543210';

let activeProfile: ActiveProfile;
let session: WalletSessionManager;
let services: ProfileBound[];
let steps: string[];
let warnings: string[];
let isEngineLent: boolean;
let engineRests: Promise<void>;
/** Runs in the place of a backup that ends, with the number of the wait. */
let backupEnds: (wait: number) => Promise<void>;
let switcher: ProfileSwitcher;

beforeEach(() => {
  activeProfile = new ActiveProfile();
  session = new WalletSessionManager();
  services = [];
  steps = [];
  warnings = [];
  isEngineLent = false;
  engineRests = Promise.resolve();
  backupEnds = async () => {};
  AppLogger.init(({ level, message }) => level === 'warning' && warnings.push(message));
  // The expected entry has the new id and no changing mark, so listeners hear of a profile only
  // when its change is over.
  activeProfile.addListener(() => note('published'));
  let waits = 0;
  // The callbacks read the variables above when they are called, so a test may set them after the
  // switcher is built.
  switcher = new ProfileSwitcher({
    activeProfile,
    session,
    exists: async () => true,
    boundServices: () => services,
    backupsIdle: () => {
      note('backups');
      waits += 1;
      return backupEnds(waits);
    },
    engineIdle: () => {
      note('engine');
      return engineRests;
    },
    isEngineLent: () => isEngineLent,
    clearWebData: async () => note('web data'),
    startUpSteps: [async (id) => note(`start of ${id}`), async () => note('migration')],
  });
});

afterEach(() => AppLogger.init());

/**
 * Keeps the loaded profile and the changing mark with each step, such as "contacts: 0123456789ab,
 * changing", so one list proves order and state together.
 */
const note = (step: string) => {
  steps.push(`${step}: ${activeProfile.id}${activeProfile.changing ? ', changing' : ''}`);
};

const open = (coin = CoinType.monero) => FakeLifecycleWallet.opened(coin);

class Contacts implements ProfileBound {
  async resetForProfile(): Promise<void> {
    note('contacts');
  }
}

class Broken implements ProfileBound {
  async resetForProfile(): Promise<void> {
    // The text must not reach the log; the expected warning names only the class and the kind of
    // error.
    throw new RangeError('a secret');
  }
}

test('the new profile is loaded when the old one has come to rest, and told when all is ready', async () => {
  services = [new Broken(), new Contacts()];
  const wallet = open();
  // Holding the close keeps the old profile from coming to rest after the session has let go of
  // its wallet.
  const closing = wallet.holdNext('close');
  const sessionChange = Promise.withResolvers<void>();
  void session.changeSession(() => sessionChange.promise);
  const change = switcher.activate(decoy);
  await expect.poll(() => activeProfile.changing).toBe(true);

  session.begin('monero_1', wallet);
  session.clear();
  sessionChange.resolve();
  // Gives the change a chance to go too far; with the close still held, no step may have been
  // recorded.
  await new Promise((resolve) => setTimeout(resolve));
  expect(steps).toEqual([]);
  closing.resolve();
  await change;

  const begin = steps.indexOf(`contacts: ${decoy}, changing`);
  // A set, because the backups and the engine may be asked in any order and more than once.
  expect(new Set(steps.slice(0, begin))).toEqual(
    new Set(['backups: real, changing', 'engine: real, changing']),
  );
  // From the first reset on the order is fixed, and the profile is published last.
  expect(steps.slice(begin)).toEqual([
    `contacts: ${decoy}, changing`,
    `web data: ${decoy}, changing`,
    `start of ${decoy}: ${decoy}, changing`,
    `migration: ${decoy}, changing`,
    `published: ${decoy}`,
  ]);
  expect(warnings).toEqual(['Profile: Broken could not be reset (RangeError).']);
  expect(activeProfile.generation).toBe(1);
});

test('nothing changes while a wallet is open or the engine is lent', async () => {
  session.begin('monero_1', open());
  await expect(switcher.activate(decoy)).rejects.toThrow(
    'a wallet is open; close it before changing profile',
  );
  session.clear();
  isEngineLent = true;
  await expect(switcher.activate(decoy)).rejects.toThrow('the wallet engine is in use');
  isEngineLent = false;
  // The wallet opens while the switcher waits for backups, so the first check has already passed.
  backupEnds = async () => session.begin('monero_1', open());
  await expect(switcher.activate(decoy)).rejects.toThrow('a wallet opened while the profile was changing');
  // Three refusals leave the id, the mark and the counter as they were.
  expect([activeProfile.id, activeProfile.changing, activeProfile.generation]).toEqual(['real', false, 0]);
});

test('a session change that begins during the waits is waited for as well', async () => {
  const reopened = Promise.withResolvers<void>();
  backupEnds = async (wait) => {
    if (wait === 1) {
      void session.changeSession(async () => {
        await reopened.promise;
        session.begin('monero_1', open());
      });
    }
  };
  const change = switcher.activate(decoy);
  // The wallet opens about 5 ms later. Were that not waited for, the change would succeed rather
  // than be refused.
  setTimeout(reopened.resolve, 5);
  await expect(change).rejects.toThrow('a wallet opened while the profile was changing');
});

test('who waits for work that never ends is told so after a minute, and the profile stays', async () => {
  vi.useFakeTimers();
  void session.changeSession(() => Promise.withResolvers<void>().promise);
  const change = switcher.activate(decoy);
  // The expectation is attached before the clock moves, so the rejection finds a handler when it
  // comes.
  await Promise.all([
    expect(change).rejects.toThrow('the work of the loaded profile does not end'),
    vi.advanceTimersByTimeAsync(60_000),
  ]);
  vi.useRealTimers();
  expect([activeProfile.id, activeProfile.changing]).toEqual(['real', false]);
});

test('an engine that hangs keeps nobody from another profile', async () => {
  vi.useFakeTimers();
  engineRests = Promise.withResolvers<void>().promise;
  const change = switcher.activate(decoy);
  // Two seconds must be enough for the change to stop waiting for the engine.
  await vi.advanceTimersByTimeAsync(2_000);
  vi.useRealTimers();
  await change;
  expect(activeProfile.id).toBe(decoy);
});

test('changes run one after the other, also when one fails', async () => {
  isEngineLent = true;
  // The flag falls when the first change has settled. Changes running beside it would still find
  // the engine lent and be refused too.
  const refused = switcher.activate(decoy).finally(() => {
    isEngineLent = false;
  });
  const changes = [decoy, innerDecoy, innerDecoy].map((id) => switcher.activate(id));
  await expect(refused).rejects.toThrow('the wallet engine is in use');
  await Promise.all(changes);
  // Three changes, two publications: the second switch to the same profile has nothing to publish.
  expect(steps.filter((step) => step.startsWith('published'))).toEqual([
    `published: ${decoy}`,
    `published: ${innerDecoy}`,
  ]);
});

test('nothing of one profile is seen in the other, however late the answers come', async () => {
  const device = createFakeDevice();
  const storage = new SecureStorage(device);
  const preferences = new ProfilePreferences(device.preferences, () => activeProfile.id);
  const paths = new ProfilePaths(activeProfile, device);
  const registry = new WalletRegistry(preferences);
  const database = new AppDatabase(device.databases, () => paths.databaseFile());
  const transfers = new TxCacheDataSource(database);
  const activeWallet = new ActiveWalletStore(preferences, registry);
  const cacher = new WalletAddressCacher(session, registry);
  cacher.start();
  services = [registry, database, activeWallet, cacher];
  const indexStore = new ProfileIndexStore(storage);
  const vault = new ProfileVault({ storage, indexStore, activeProfile, hasher: new PinHasher() });
  const unlock = new ProfileUnlock({ vault, indexStore, activeProfile, storage, switcher });

  // Writes to whichever profile is loaded, so the same id can exist in both.
  const addWallet = async (id: string) => {
    await registry.add({ id, coin: CoinType.monero, displayName: id, createdAt: 1 });
    await activeWallet.write(id);
  };
  const transfer = new WalletTransfer({
    txId: 'tx',
    assetId: 'monero:native',
    amount: 5n,
    incoming: true,
    confirmations: 1,
    timestamp: new Date(0),
    comment: '',
  });

  await addWallet('shared_id');
  const wallet = open();
  // The held close delays the first switch; the held address and balances are answered when
  // another profile is loaded.
  const [address, closing] = [wallet.holdNext('getAddress'), wallet.holdNext('close')];
  const slowBalances = wallet.holdNext('getBalances');
  wallet.setBalance(7n);
  session.begin('shared_id', wallet);
  // Writes history and a name about 5 ms after the wallet is let go, which must still land in the
  // real profile.
  const lateHistory = session.changeSession(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5));
    await transfers.upsertTransfers('shared_id', [transfer], 1);
    await registry.rename('shared_id', 'Savings');
  });
  session.clear();
  const toDecoy = unlock.load(decoy);
  // Comes after the 5 ms of the history, so both kinds of late work are pending when the switch
  // begins.
  setTimeout(closing.resolve, 10);
  // The way back is asked for while the real profile is still the loaded one.
  await expect.poll(() => activeProfile.changing).toBe(true);
  expect(activeProfile.id).toBe('real');
  const backToReal = unlock
    .load('real')
    .then(() => [activeProfile.id, registry.byId('shared_id')?.displayName]);
  await Promise.all([lateHistory, toDecoy]);
  expect(await backToReal).toEqual(['real', 'Savings']);

  await unlock.load(decoy);
  expect([registry.all, activeWallet.activeWalletId]).toEqual([[], null]);
  // Gives the late answers an entry with the same id that they could wrongly fill.
  await addWallet('shared_id');
  address.resolve();
  slowBalances.resolve();
  await new Promise((resolve) => setTimeout(resolve, 5));
  // The balance was set to 7, so a leak would show as a value rather than null.
  expect(registry.byId('shared_id')).toMatchObject({ receiveAddress: null, balanceAtomic: null });
  expect(await transfers.getTransfer('shared_id', 'tx')).toBeNull();

  // Back in the real profile, the rename and the transfer prove that the late work was kept and
  // not just dropped.
  await unlock.load('real');
  expect(registry.byId('shared_id')?.displayName).toBe('Savings');
  expect(await transfers.getTransfer('shared_id', 'tx')).toEqual(transfer);
});
