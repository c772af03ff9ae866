import { cp, mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalHost, startLocalHost } from '../host/testing/local_host';
import { resolveAppEntry } from './app_entry';
import { CoinType } from './core/coins/coin_type';
import { addContactToken } from './core/contacts/add_contact';
import { AddContactParams } from './core/contacts/contact_params';
import { initContactServices } from './core/contacts/init_contact_services';
import { listContactsToken } from './core/contacts/list_contacts';
import { appDatabaseToken } from './core/database/app_database';
import { createWalletToken } from './core/lifecycle/add/create_wallet';
import { CreateWalletParams } from './core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from './core/lifecycle/add/new_wallet_identity';
import { ProfileId } from './core/profile/profile_id';
import { ProfileIndex } from './core/profile/profile_index';
import { profileIndexStoreToken } from './core/profile/profile_index_store';
import { preferencesToken, profilePreferencesToken } from './core/profile/profile_preferences';
import { profileVaultToken } from './core/profile/profile_vault';
import { WalletRegistry, walletRegistryToken } from './core/registry/wallet_registry';
import { profileSwitcherToken } from './core/session/profile_switcher';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { lostStoresKey } from './core/storage/note_lost_store';
import { secureStorageToken } from './core/storage/secure_storage';
import { type StorageLoss, storageLossesToken } from './core/storage/storage_losses';
import { FakeLifecycleWallet } from './core/wallet/testing/fake_lifecycle_wallet';
import { keepWalletOwner } from './core/wallet_files/wallet_owners';
import { init } from './injection_container';
import { ContactsMessages } from './l10n/contacts_messages';
import { StorageMessages } from './l10n/storage_messages';
import { initPageServices } from './page_services';
import { HostDatabases } from './platform/databases/host_databases';
import { deviceToken } from './platform/device';
import { HostEngines } from './platform/engines/host_engines';
import { createFakeDevice } from './platform/fake_device';
import { HostFileSystem } from './platform/files/host_file_system';
import { HostPreferences } from './platform/preferences/host_preferences';
import { FakeSockets } from './platform/sockets/fake_sockets';
import { SocketFailure } from './platform/sockets/sockets';
import { sl } from './toolkit/locator';

const pin = '246810';
const duressPin = '135791';
const decoy = '0123456789ab';

/** The app with two wallets and a decoy, over the host's real stores. */
let host: LocalHost;
/** What lay in the data folder when all was well. */
let copy: string;
/** What lay there when only the first wallet had been made. */
let olderCopy: string;
let stores: readonly string[];
let whole: Awaited<ReturnType<typeof readWallets>>;

beforeAll(async () => {
  host = await startLocalHost();
  copy = `${host.dataFolder}-copy`;
  olderCopy = `${host.dataFolder}-older`;
  await start(() => create(CoinType.zano, 'Savings'));
  await host.restart(() => cp(host.dataFolder, olderCopy, { recursive: true }));
  whole = await start(async () => {
    await create(CoinType.zano, 'Rent');
    await createDecoy();
    return readWallets();
  });
  await host.restart(() => cp(host.dataFolder, copy, { recursive: true }));
  stores = (await readdir(copy)).filter((name) => !name.endsWith('.copy'));
});
afterAll(async () => {
  await host.stop();
  await rm(copy, { recursive: true });
  await rm(olderCopy, { recursive: true });
});

/** Opens the app for as long as `use` needs it. */
async function start<T>(use: () => Promise<T>): Promise<T> {
  const link = await host.connect();
  const sockets = new FakeSockets(() => {
    throw new SocketFailure('socket', 'there is no network');
  });
  await init(
    createFakeDevice({
      databases: new HostDatabases(link.services.databases),
      engines: new HostEngines(link),
      files: new HostFileSystem(link),
      preferences: await HostPreferences.load(link),
      secretStore: link.services.secretStore,
      sockets,
    }),
  );
  try {
    return await use();
  } finally {
    const session = sl.get(walletSessionManagerToken);
    session.lock();
    await session.pendingCloses;
    sl.reset();
  }
}

async function create(coin: CoinType, name: string): Promise<void> {
  sl.registerOnce(initPageServices);
  const registry = sl.get(walletRegistryToken);
  const identity = newWalletIdentity(coin, registry, { now: () => 1 });
  const result = await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin }));
  expect(result).toMatchObject({ ok: true });
  await registry.rename(identity.walletId, name);
}

async function createDecoy(): Promise<void> {
  await sl.get(profileVaultToken).writeSlot(1, duressPin);
  await sl.get(profileIndexStoreToken).write(ProfileIndex.initial.withChild(decoy, ProfileId.real, 1));
  const id = 'zano_9';
  await sl.get(deviceToken).files.writeText(`/support/wallet_${id}`, 'keys');
  await sl.get(secureStorageToken).saveWalletPassword(id, 'secret');
  await keepWalletOwner(sl.get(secureStorageToken), id, decoy);
  await decoyWallets().add({ id, coin: CoinType.zano, displayName: 'Zano Wallet', createdAt: 9 });
}

function decoyWallets(): WalletRegistry {
  return new WalletRegistry(sl.get(profilePreferencesToken).view(decoy));
}

async function readWallets() {
  const { all } = sl.get(walletRegistryToken);
  const passwords = all.map(({ id }) => sl.get(secureStorageToken).readWalletPassword(id));
  return {
    records: all.map((record) => record.toJSON()),
    passwords: await Promise.all(passwords),
    pinOpens: await sl.get(profileVaultToken).resolve(pin),
    decoys: decoyWallets().all.map(({ id }) => id),
    duressPinOpens: await sl.get(profileVaultToken).resolve(duressPin),
  };
}

/** Of a folder the place stays, as where a disk is not mounted yet. */
async function takeAway(names: readonly string[]): Promise<void> {
  for (const name of names) {
    const isFolder = !name.includes('.');
    await rm(join(host.dataFolder, name), { recursive: true });
    await (isFolder ? mkdir(join(host.dataFolder, name)) : rm(join(host.dataFolder, `${name}.copy`)));
  }
}

async function damage([name = '']: readonly string[]): Promise<void> {
  const files = name === 'databases' ? ['databases/rivevir_ovuvor.db'] : [name, `${name}.copy`];
  for (const file of files) {
    await writeFile(join(host.dataFolder, file), 'no longer what it was');
  }
}

async function putBack(names: readonly string[]): Promise<void> {
  const isMeant = (name: string) => names.includes(name.replace(/\.copy$/, ''));
  for (const name of (await readdir(copy)).filter(isMeant)) {
    await cp(join(copy, name), join(host.dataFolder, name), { recursive: true });
  }
}

const { databaseLost, listLost, filesLost, passwordsLost } = StorageMessages;

const harms = { without: takeAway, 'with damaged': damage };

test.each<[keyof typeof harms, string, readonly StorageLoss[], string]>([
  ['without', 'preferences.entries', [listLost], '/unlock'],
  ['without', 'secrets.entries', [passwordsLost], '/onboarding'],
  ['without', 'master_keys.entries', [], '/unlock'],
  ['without', 'support', [filesLost], '/unlock'],
  ['without', 'databases', [databaseLost.missing], '/unlock'],
  ['without', 'documents', [], '/unlock'],
  ['with damaged', 'preferences.entries', [listLost], '/unlock'],
  ['with damaged', 'secrets.entries', [], '/unlock'],
  ['with damaged', 'master_keys.entries', [], '/unlock'],
  ['with damaged', 'databases', [databaseLost.damaged], '/unlock'],
])('a start %s "%s" says so, goes on, and costs nothing', async (harm, name, losses, entry) => {
  await host.restart(() => harms[harm]([name]));
  await start(async () => {
    expect(await resolveAppEntry()).toBe(entry);
    const session = sl.get(walletSessionManagerToken);
    session.recordPinEntered(session.lockGeneration);
    await sl.get(appDatabaseToken).database();
    const untold = sl.get(storageLossesToken);
    for (const loss of losses) {
      expect(untold.first).toBe(loss);
      untold.markRead(loss);
    }
    expect(untold.first).toBeNull();
  });
  await host.restart(() => putBack([name]));
  expect(await start(readWallets)).toEqual(whole);
});

test('a backup learns that the settings began anew, even if the app ended right then', async () => {
  const noted = () => sl.get(preferencesToken).getStringList(lostStoresKey);
  await start(() => sl.get(preferencesToken).remove(lostStoresKey));
  expect(await start(async () => noted())).toBeNull();
  await host.restart(() => takeAway(['preferences.entries']));
  await start(async () => {});
  expect(await start(async () => noted())).toEqual(['preferences']);
  await host.restart(() => putBack(['preferences.entries']));
});

test('what a profile has lost is told to its owner, and to nobody else', async () => {
  await start(async () => {
    sl.registerOnce(initContactServices);
    const contact = { name: 'Ann', address: '', alias: 'ann', coin: CoinType.zano };
    expect(await sl.get(addContactToken).call(new AddContactParams(contact))).toMatchObject({ ok: true });
  });
  const support = join(host.dataFolder, 'support');
  const isLost = (name: string) =>
    name === 'contacts.json' || name.startsWith(`wallet_${whole.records[0]?.id}`);
  await host.restart(async () => {
    for (const name of (await readdir(support)).filter(isLost)) {
      await rm(join(support, name));
    }
  });
  const told = await start(async () => {
    sl.registerOnce(initContactServices);
    const session = sl.get(walletSessionManagerToken);
    const untold = sl.get(storageLossesToken);
    const readAll = () => {
      const read: StorageLoss[] = [];
      for (let loss = untold.first; loss; loss = untold.first) {
        read.push(loss);
        untold.markRead(loss);
      }
      return read;
    };
    const afterPinOf = async (profile: ProfileId) => {
      session.lock();
      await sl.get(profileSwitcherToken).activate(profile);
      session.begin(profile, FakeLifecycleWallet.opened(CoinType.zano), { unlockedWith: 'pin' });
      await sl.get(listContactsToken).call();
      return readAll();
    };
    await sl.get(listContactsToken).call();
    const onLockScreen = readAll();
    return [onLockScreen, await afterPinOf(decoy), await afterPinOf(ProfileId.real)];
  });
  expect(told).toEqual([[], [], [filesLost, ContactsMessages.bookLost.missing]]);
  await host.restart(() => putBack(['support']));
});

test('an older file put back beside its newer twin costs nothing', async () => {
  for (const name of (await readdir(olderCopy)).filter((name) => name.includes('.entries'))) {
    await host.restart(() => cp(join(olderCopy, name), join(host.dataFolder, name)));
    expect(await start(readWallets), `after "${name}" was put back`).toEqual(whole);
  }
});

test('where the lists are lost for good, no profile finds the wallets of another one', async () => {
  await host.restart(() => takeAway(['preferences.entries']));
  const idsOf = () => sl.get(walletRegistryToken).all.map(({ id }) => id);
  const found = await start(async () => {
    const own = idsOf();
    await sl.get(profileSwitcherToken).activate(decoy);
    return [own, idsOf()];
  });
  expect(found).toEqual([whole.records.map(({ id }) => id), whole.decoys]);
  await host.restart(() => putBack(['preferences.entries']));
  expect(await start(readWallets)).toEqual(whole);
});

test('a start without any two stores costs nothing once they are back', async () => {
  const pairs = stores.flatMap((first, index) => stores.slice(index + 1).map((second) => [first, second]));
  expect(pairs.length).toBeGreaterThan(20);
  for (const names of pairs) {
    await host.restart(() => takeAway(names));
    await start(async () => {});
    await host.restart(() => putBack(names));
    expect(await start(readWallets), `after a start without ${names.join(' and ')}`).toEqual(whole);
  }
}, 120_000);
