/*
 * Lets several profiles write at once on a fake device and checks that nothing of one ends up in
 * the preferences, database or contacts file of another. `startApp` wires the services around one
 * `ActiveProfile`, and `slow` delays the answers of the device, so that writes begun for one
 * profile can still be under way when the next is loaded. Meanwhile `makeProfile` fills a third
 * profile that is never loaded. What is written carries the mark of its owner, and the test
 * searches the stored data for these marks.
 */
import { setImmediate } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { delay } from '#/toolkit/timers';
import { Asset } from '../assets/asset';
import { AssetRegistry } from '../assets/asset_registry';
import { AssetVisibilityService } from '../assets/asset_visibility_service';
import { UserTokenStore } from '../assets/user_token_store';
import { CoinType } from '../coins/coin_type';
import { AppDatabase } from '../database/app_database';
import { walletTables } from '../database/schema';
import { SentRecipientsDataSource } from '../database/sent_recipients_data_source';
import { ActiveWalletStore } from '../registry/active_wallet_store';
import { WalletAddressCacher } from '../registry/wallet_address_cacher';
import { WalletRegistry } from '../registry/wallet_registry';
import { ProfileSwitcher } from '../session/profile_switcher';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { ActiveProfile } from './active_profile';
import { ProfileKeyPolicy } from './profile_key_policy';
import { ProfilePaths } from './profile_paths';
import { ProfilePreferences } from './profile_preferences';

const decoy = '0123456789ab';
const innerDecoy = 'ba9876543210';

/** The same service, whose answers come late and not in the order of the calls. So do those of what it opens. */
function slow<T extends object>(service: T): T {
  let calls = 0;
  return new Proxy(service, {
    get(target, name) {
      // Getters run on the target, as the methods below do: a proxy has none of the private fields
      // of the object it wraps.
      const member = Reflect.get(target, name, target);
      if (typeof member !== 'function') {
        return member;
      }
      return (...values: unknown[]) => {
        const answer = member.apply(target, values);
        // An answer that isn't a promise is passed on at once, since callers don't await it.
        if (!(answer instanceof Promise)) {
          return answer;
        }
        calls += 1;
        // Seven calls in a row wait 5, 3, 1, 6, 4, 2 and 0, so a later call often answers before
        // an earlier one.
        const wait = (calls * 5) % 7;
        return answer.then(async (value) => {
          await delay(wait);
          // `in` throws on texts, numbers and null, hence the test for an object first. What has a
          // `transaction` member, such as an opened database, is slowed down as well.
          return Object(value) === value && 'transaction' in value ? slow(value) : value;
        });
      };
    },
  });
}

/** All of the app that keeps something for a profile. */
function startApp(device: FakeDevice) {
  const { files } = device;
  const activeProfile = new ActiveProfile();
  const session = new WalletSessionManager();
  // Given as a function, the id is looked up when it is needed, so the same object serves
  // whichever profile is loaded. The database gets its path in the same way.
  const preferences = new ProfilePreferences(device.preferences, () => activeProfile.id);
  const paths = new ProfilePaths(activeProfile, device);
  const registry = new WalletRegistry(preferences);
  const database = new AppDatabase(device.databases, () => paths.databaseFile());
  const recipients = new SentRecipientsDataSource(database);
  const activeWallet = new ActiveWalletStore(preferences, registry);
  const cacher = new WalletAddressCacher(session, registry);
  const assets = new AssetRegistry(preferences);
  const tokens = new UserTokenStore(preferences);
  const visibility = new AssetVisibilityService(preferences);
  cacher.start();
  const switcher = new ProfileSwitcher({
    activeProfile,
    session,
    exists: async () => true,
    // These are reset when another profile is loaded; one left out could carry state of the old
    // profile into the new one. `recipients` is not listed itself, but it is built on `database`,
    // which is.
    boundServices: () => [registry, database, activeWallet, cacher, assets, tokens, visibility],
    backupsIdle: async () => {},
    engineIdle: async () => {},
    isEngineLent: () => false,
    clearWebData: async () => {},
    startUpSteps: [],
  });

  /** Opens a new wallet, uses it and closes it again. What is written has the mark in it. */
  async function workWithWallet(mark: string): Promise<void> {
    const id = `monero_${mark}`;
    const token = new Asset({
      id: `ethereum:${mark}`,
      ticker: mark,
      name: mark,
      decimals: 6,
      chain: 'ethereum',
    });
    const wallet = slow(Object.assign(FakeLifecycleWallet.opened(CoinType.monero), { address: mark }));
    // All of these begin without waiting for one another, while the profile of this mark is
    // loaded. They may end after the next switch, and must still land with the profile they began
    // in.
    const writes = [
      registry.add({ id, coin: CoinType.monero, displayName: mark, createdAt: 1 }),
      activeWallet.write(id),
      recipients.remember({ walletId: id, txId: 'tx', address: mark, alias: '' }),
      tokens.add(token),
      visibility.setEnabled(token.id, true),
      paths.contactsFileFor(activeProfile.id).then((path) => files.writeText(path, mark)),
    ];
    session.begin(id, wallet);
    assets.learn([token]);
    // The session ends while the writes are still pending, so whatever it set off has to finish
    // without an open wallet.
    session.clear();
    await Promise.all(writes);
  }

  /** Makes a profile that isn't loaded, as the duress mode does, while others are loaded in turn. */
  async function makeProfile(id: string, mark: string): Promise<void> {
    // The view and the database below are bound to the given id, not to the loaded profile, so the
    // switches that happen meanwhile must not move their writes.
    const view = preferences.view(id);
    const ownDatabase = new AppDatabase(device.databases, () => paths.databaseFileFor(id));
    for (const walletId of [`zano_${mark}`, `tron_${mark}`]) {
      const wallet = { id: walletId, coin: CoinType.zano, displayName: mark, createdAt: 1 };
      await new WalletRegistry(view).add(wallet);
      await new ActiveWalletStore(view, new WalletRegistry(view)).write(walletId);
      const recipient = { walletId, txId: 'tx', address: mark, alias: '' };
      await new SentRecipientsDataSource(ownDatabase).remember(recipient);
      await files.writeText(await paths.contactsFileFor(id), mark);
    }
  }
  return { activeProfile, makeProfile, paths, switcher, workWithWallet };
}

test('with every answer late, all that a profile writes lands in its own places', async () => {
  const device = createFakeDevice();
  const { activeProfile, makeProfile, paths, switcher, workWithWallet } = startApp({
    ...device,
    preferences: slow(device.preferences),
    databases: slow(device.databases),
    files: slow(device.files),
  });
  // Not awaited, so that it runs alongside all the switches below.
  const work = [makeProfile(innerDecoy, 'INNER')];
  for (const [id, mark] of [
    ['real', 'REAL'],
    [decoy, 'DECOY'],
    ['real', 'REAL'],
    [decoy, 'DECOY'],
  ] as const) {
    // Awaiting this would wait for the whole switch. Only the change of the id is waited for, and
    // the work starts while the bound services may still be resetting.
    work.push(switcher.activate(id));
    // Other services still load the profile.
    while (activeProfile.id !== id) {
      // Gives timers and other pending work a turn. Awaiting a promise that is already resolved
      // would keep the loop from ever letting them run.
      await setImmediate();
    }
    work.push(workWithWallet(mark));
  }
  await Promise.all(work);

  // Repeated marks count once, so a foreign one shows up as a second element. Data without any
  // mark gives an empty list, as `new Set(null)` is empty, so lost writes fail the test too.
  const marksIn = (stored: unknown) => [...new Set(JSON.stringify(stored).match(/REAL|DECOY|INNER/g))];
  const entries = [...device.preferences.saved];
  // A key without the prefix of a decoy counts as the real profile's. A decoy's entry saved
  // without its prefix would therefore show as a foreign mark there.
  const ownerOf = ([key]: readonly [string, unknown]) =>
    [decoy, innerDecoy].find((id) => key.startsWith(ProfileKeyPolicy.profilePrefix(id))) ?? 'real';
  const marksOf = async (id: string) => {
    // `device` itself still has the undelayed services, over the same stores that the slowed ones
    // wrote to.
    const database = await device.databases.open(await paths.databaseFileFor(id));
    const rows = await Promise.all(walletTables.map((table) => database.query(`SELECT * FROM ${table}`)));
    return {
      preferences: marksIn(entries.filter((entry) => ownerOf(entry) === id)),
      database: marksIn(rows),
      files: marksIn(await device.files.readText(await paths.contactsFileFor(id))),
    };
  };
  expect(await marksOf('real')).toEqual({ preferences: ['REAL'], database: ['REAL'], files: ['REAL'] });
  expect(await marksOf(decoy)).toEqual({ preferences: ['DECOY'], database: ['DECOY'], files: ['DECOY'] });
  expect(await marksOf(innerDecoy)).toEqual({
    preferences: ['INNER'],
    database: ['INNER'],
    files: ['INNER'],
  });
});
