import { cp, mkdir, readdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LocalHost, startLocalHost } from '../host/testing/local_host';
import { resolveAppEntry } from './app_entry';
import { CoinType } from './core/coins/coin_type';
import { profileVaultToken } from './core/profile/profile_vault';
import { walletRegistryToken } from './core/registry/wallet_registry';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { secureStorageToken } from './core/storage/secure_storage';
import { type StorageLoss, storageLossesToken } from './core/storage/storage_losses';
import { createWalletToken } from './features/wallets/domain/create_wallet';
import { CreateWalletParams } from './features/wallets/domain/create_wallet_params';
import { newWalletIdentity } from './features/wallets/domain/new_wallet_identity';
import { initWalletServices } from './features/wallets/injection_container';
import { init } from './injection_container';
import { StorageMessages } from './l10n/storage_messages';
import { HostDatabases } from './platform/databases/host_databases';
import { HostEngines } from './platform/engines/host_engines';
import { createFakeDevice } from './platform/fake_device';
import { HostFileSystem } from './platform/files/host_file_system';
import { HostPreferences } from './platform/preferences/host_preferences';
import { FakeSockets } from './platform/sockets/fake_sockets';
import { SocketFailure } from './platform/sockets/sockets';
import { sl } from './toolkit/locator';

const pin = '246810';

/** The app with two wallets, over the host's real stores. */
let host: LocalHost;
/** What lay in the data folder when all was well. */
let copy: string;
let stores: readonly string[];
let whole: Awaited<ReturnType<typeof readWallets>>;

beforeAll(async () => {
  host = await startLocalHost();
  whole = await start(async () => {
    sl.registerOnce(initWalletServices);
    await create(CoinType.zano, 'Savings');
    await create(CoinType.zano, 'Rent');
    return readWallets();
  });
  copy = `${host.dataFolder}-copy`;
  await host.restart(() => cp(host.dataFolder, copy, { recursive: true }));
  stores = (await readdir(copy)).filter((name) => !name.endsWith('.copy'));
});
afterAll(async () => {
  await host.stop();
  await rm(copy, { recursive: true });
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
  const registry = sl.get(walletRegistryToken);
  const identity = newWalletIdentity(coin, registry, { now: () => 1 });
  const result = await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin }));
  expect(result).toMatchObject({ ok: true });
  await registry.rename(identity.walletId, name);
}

async function readWallets() {
  const { all } = sl.get(walletRegistryToken);
  const passwords = all.map(({ id }) => sl.get(secureStorageToken).readWalletPassword(id));
  return {
    records: all.map((record) => record.toJSON()),
    passwords: await Promise.all(passwords),
    pinOpens: await sl.get(profileVaultToken).resolve(pin),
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

async function putBack(names: readonly string[]): Promise<void> {
  const isMeant = (name: string) => names.includes(name.replace(/\.copy$/, ''));
  for (const name of (await readdir(copy)).filter(isMeant)) {
    await cp(join(copy, name), join(host.dataFolder, name), { recursive: true });
  }
}

const { listLost, filesLost, passwordsLost } = StorageMessages;

test.each<[string, readonly StorageLoss[], string]>([
  ['preferences.entries', [listLost], '/unlock'],
  ['secrets.entries', [passwordsLost], '/onboarding'],
  ['master_keys.entries', [], '/unlock'],
  ['support', [filesLost], '/unlock'],
  ['documents', [], '/unlock'],
])('a start without "%s" says so and goes on', async (name, losses, entry) => {
  await host.restart(() => takeAway([name]));
  await start(async () => {
    expect(await resolveAppEntry()).toBe(entry);
    const untold = sl.get(storageLossesToken);
    for (const loss of losses) {
      expect(untold.first).toBe(loss);
      untold.markRead(loss);
    }
    expect(untold.first).toBeNull();
  });
  await host.restart(() => putBack([name]));
});

test('a start without one store or two costs no wallet and no PIN once they are back', async () => {
  const missing = stores.flatMap((first, index) => stores.slice(index).map((second) => [first, second]));
  expect(missing.length).toBeGreaterThan(20);
  for (const [first = '', second = ''] of missing) {
    const names = [...new Set([first, second])];
    await host.restart(() => takeAway(names));
    await start(async () => {});
    await host.restart(() => putBack(names));
    expect(await start(readWallets), `after a start without ${names.join(' and ')}`).toEqual(whole);
  }
}, 120_000);
