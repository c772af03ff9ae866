/*
 * Runs init on a fake device whose storage was prepared the way an earlier run could have left it,
 * then asks resolveAppEntry or the registered services what came of it. Each test makes its own
 * device, but the locator is shared by all of them. It is therefore emptied after each test, and
 * also within one that starts the app twice.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { resolveAppEntry } from './app_entry';
import { FeatureFlags } from './config/feature_flags';
import { CoinType } from './core/coins/coin_type';
import { CompanionPermissionStore } from './core/dapps/dapp_permission_store';
import { activeProfileToken } from './core/profile/active_profile';
import { ProfileId } from './core/profile/profile_id';
import { ProfileIndex } from './core/profile/profile_index';
import { ProfileIndexStore } from './core/profile/profile_index_store';
import { profilePathsToken } from './core/profile/profile_paths';
import { preferencesToken } from './core/profile/profile_preferences';
import { WalletRegistry, walletRegistryToken } from './core/registry/wallet_registry';
import { profileSwitcherToken } from './core/session/profile_switcher';
import { SecureStorage } from './core/storage/secure_storage';
import { storageLossesToken } from './core/storage/storage_losses';
import { init } from './injection_container';
import { createFakeDevice } from './platform/fake_device';
import { SecretStoreError } from './platform/secret_store/secret_store';
import { sl } from './toolkit/locator';

/**
 * The id of a profile beside the real one. Its preferences lie under a prefix with this id, as in
 * profile.0123456789ab.wallet_registry_v1, while those of the real profile have no prefix.
 */
const decoy = '0123456789ab';

afterEach(() => {
  sl.reset();
  // Done here and not at the end of the test that needs fake timers, so that it happens after a
  // failure as well.
  vi.useRealTimers();
});

/**
 * Leaves four traces of one Zano wallet: its file, its path and its password in the secure
 * storage, and its record in the registry list. The tests then take away or change single traces
 * to play a run that broke off.
 */
async function deviceWithWallet() {
  const device = createFakeDevice();
  const path = `${device.files.folders.applicationSupport}/wallet_zano_1`;
  await device.files.writeText(path, 'keys');
  const storage = new SecureStorage(device);
  await storage.saveWalletFilePath('zano_1', path);
  await storage.saveWalletPassword('zano_1', 'secret');
  await device.preferences.setString(
    'wallet_registry_v1',
    JSON.stringify([{ id: 'zano_1', coin: 'zano', displayName: 'Zano Wallet', createdAt: 1 }]),
  );
  return { device, storage, path };
}

test('a first start leads to onboarding, a later one to the lock', async () => {
  const fresh = createFakeDevice();
  await init(fresh);
  expect(await resolveAppEntry()).toBe('/onboarding');
  // Starting alone must not create the database file.
  expect(await fresh.databases.exists(await sl.get(profilePathsToken).databaseFile())).toBe(false);
  // The first init has filled the locator, and the second one registers the same tokens again.
  sl.reset();

  const { device } = await deviceWithWallet();
  await init(device);
  expect(await resolveAppEntry()).toBe('/unlock');
  expect(sl.get(walletRegistryToken).all.map(({ coin }) => coin)).toEqual([CoinType.zano]);
});

test('a wallet whose deletion broke off is no loss: the app begins as after the deletion', async () => {
  const { device, storage, path } = await deviceWithWallet();
  await storage.savePinHash('primary', 'record');
  // This mark says that the deletion was begun. With the file gone as well, init has to finish the
  // work; without the mark the same state would look like a lost wallet.
  await device.preferences.setBool('deletion_begun_zano_1', true);
  // Its key ends with the id of the wallet, and so do the others that the filter below looks for.
  // None of them may outlive the deletion.
  await device.preferences.setString('asset_order_zano_1', 'left');
  await new WalletRegistry(device.preferences).setReceiveAddress('zano_1', 'ZxAddress');
  const sites = new CompanionPermissionStore(device.preferences);
  // The permission names the wallet by its address, not by its id, so it can be found only through
  // the address stored on the line before.
  await sites.grant('https://shop.example', 'ZxAddress', ['general']);
  const clearSites = vi.spyOn(device.webViews, 'clear');
  await device.files.delete(path);
  await init(device);
  expect(sl.get(storageLossesToken).first).toBeNull();
  expect(await resolveAppEntry()).toBe('/onboarding');
  expect(await storage.hasPin('primary')).toBe(false);
  expect([...device.preferences.getKeys()].filter((key) => key.endsWith('zano_1'))).toEqual([]);
  expect(sites.all.size).toBe(0);
  // The web data is cleared because no wallet is left after the deletion, and only once although
  // init looks for broken deletions twice.
  expect(clearSites).toHaveBeenCalledOnce();
});

test('decoys from a time when they were called after an alias lose that name, and so does its wallet', async () => {
  const { device } = await deviceWithWallet();
  const { preferences } = device;
  // The decoy is not loaded in this test. Its stored list has to be repaired all the same, which
  // is why it is read from the raw preferences below.
  const decoyList = `profile.${decoy}.wallet_registry_v1`;
  const named = (id: string) =>
    JSON.stringify([{ id, coin: 'zano', displayName: '@alice7', createdAt: 1, nameSetByUser: true }]);
  await preferences.setString('wallet_registry_v1', named('zano_1'));
  await preferences.setString('owned_alias_zano_1', 'alice7');
  await preferences.setString(decoyList, named('zano_2'));
  await init(device);
  expect(sl.get(walletRegistryToken).all).toMatchObject([{ displayName: 'Zano Wallet' }]);
  expect(preferences.getString(decoyList)).toContain('"displayName":"Zano Wallet"');
});

test('a wallet stays known when the secure storage can not be read', async () => {
  vi.useFakeTimers();
  const { device } = await deviceWithWallet();
  device.secretStore.fail = () => new SecretStoreError('KeyringUnavailable', 'locked');
  const start = init(device);
  // Lets whatever init waits for by a timer pass at once. It has to run while init is still
  // pending, so init is awaited only afterwards.
  await vi.runAllTimersAsync();
  await start;
  expect(sl.get(walletRegistryToken).all).toHaveLength(1);
  expect(await resolveAppEntry()).toBe('/unlock');
  // Now the files can't be read either. A wallet that can't be checked still counts as there, so
  // the app must not fall back to onboarding.
  device.files.fail = () => new Error('EIO');
  expect(await resolveAppEntry()).toBe('/unlock');
});

test('the profile that was opened last is loaded before any PIN, and its preferences with it', async () => {
  const { device, storage } = await deviceWithWallet();
  // Slot 0 belongs to the real profile and slot 1 to the decoy, so lastPinSlot 1 makes init load
  // the decoy.
  await new ProfileIndexStore(storage).write(
    new ProfileIndex({
      slots: [ProfileId.real, decoy, null],
      parents: new Map([[decoy, ProfileId.real]]),
      lastPinSlot: 1,
    }),
  );
  await init(device);
  expect(sl.get(activeProfileToken).id).toBe(decoy);
  // The wallet on the device belongs to the real profile, and the decoy must not show it.
  expect(sl.get(walletRegistryToken).all).toEqual([]);
  expect(await resolveAppEntry()).toBe('/unlock');

  // Stored under the prefix of the decoy. After the switch the same key is looked up in the real
  // profile and gives null.
  await sl.get(preferencesToken).setString('asset_metadata', 'of the decoy');
  const pictures = `${device.files.folders.temporary}/images`;
  await device.files.makeFolder(pictures);
  await sl.get(profileSwitcherToken).activate(ProfileId.real);
  expect(await device.files.exists(pictures)).toBe(false);
  expect(device.webViews.clears).toBe(1);
  expect(sl.get(preferencesToken).getString('asset_metadata')).toBeNull();
  expect(sl.get(walletRegistryToken).all).toHaveLength(1);
});

test('who hides the swaps behind a duress PIN hides them from nobody else', async () => {
  const { device, storage } = await deviceWithWallet();
  await new ProfileIndexStore(storage).write(ProfileIndex.initial.withChild(decoy, ProfileId.real, 1));
  // The key carries the prefix of the decoy, so the setting counts in that profile alone.
  await device.preferences.setBool(`profile.${decoy}.store_region_uk_preview_v1`, true);
  await init(device);
  const hidden: boolean[] = [];
  // The decoy comes first: a setting that stayed behind after the switch would show in the second
  // value.
  for (const id of [decoy, ProfileId.real]) {
    await sl.get(profileSwitcherToken).activate(id);
    hidden.push(!FeatureFlags.enableSwap);
  }
  expect(hidden).toEqual([true, false]);
});

test('the one decoy that there was before there were profiles leaves no swaps behind', async () => {
  const { device } = await deviceWithWallet();
  const swapOf = (walletId: string) => ({ id: `cross:${walletId}`, walletId });
  await device.preferences.setString('swap_history_v1', JSON.stringify([swapOf('decoy'), swapOf('zano_1')]));
  const finish = await init(device);
  // What needs late code is not done by init itself but by the function it returns, so the test
  // runs that before it looks at the history.
  await finish();
  const left = JSON.parse(device.preferences.getString('swap_history_v1') ?? '');
  expect(left).toEqual([expect.objectContaining(swapOf('zano_1'))]);
});
