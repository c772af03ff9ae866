/*
 * Runs the app's services in the test process, joined to a real host by a link, so that a test can
 * kill the host while wallets and duress profiles change. startApp has to come first, as the other
 * functions take their services from the shared locator it fills. Real wallets are then created
 * and opened for their addresses, keepChanging works at random until the host dies, and after a
 * new start findRemains compares what is stored with what the profiles own.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { CoinType } from '#/core/coins/coin_type';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { switchActiveWalletToken } from '#/core/lifecycle/switch/switch_active_wallet';
import { ProfileId } from '#/core/profile/profile_id';
import { profileIndexStoreToken } from '#/core/profile/profile_index_store';
import { profilePreferencesToken } from '#/core/profile/profile_preferences';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { WalletRegistry, walletRegistryToken } from '#/core/registry/wallet_registry';
import { profileSwitcherToken } from '#/core/session/profile_switcher';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { duressServiceToken } from '#/features/duress/domain/duress_service';
import { initDuressService } from '#/features/duress/init_duress_service';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostDatabases } from '#/platform/databases/host_databases';
import { deviceToken } from '#/platform/device';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { HostPreferences } from '#/platform/preferences/host_preferences';
import { sl } from '#/toolkit/locator';
import { linkPage } from './page_link';

const pin = '111111';
const duressPin = '222222';
/** Their code is loaded before any kill: an import that ends later would get the modules of the next app. */
const coins = [CoinType.zano, CoinType.bitcoin, CoinType.tron];

/** The app without its screens. Import it anew for each start: nothing of an app outlives its end. */
export async function startApp(address: string): Promise<{ end(): void }> {
  const link = await linkPage(address);
  const finish = await init(
    createFakeDevice({
      databases: new HostDatabases(link.services.databases),
      engines: new HostEngines(link),
      files: new HostFileSystem(link),
      preferences: await HostPreferences.load(link),
      secretStore: link.services.secretStore,
    }),
  );
  // Registered between init and finish, so both sets of services are in the locator when the start
  // is completed.
  sl.registerOnce(initPageServices);
  sl.registerOnce(initDuressService);
  await finish();
  return { end: () => link.close() };
}

const openAddress = () => sl.get(walletSessionManagerToken).wallet?.getAddress();

/** Unlocks the real wallets and answers the address of each. */
export async function openRealWallets(): Promise<string[]> {
  await unlock(pin);
  return openAll();
}

export async function createRealWallets(): Promise<void> {
  for (const coin of coins) {
    // Each identity is made from the registry as the wallets before it left it, so these are
    // created in turn, not at once. The clock stands still at 1, which keeps the time the same in
    // every run.
    const identity = newWalletIdentity(coin, sl.get(walletRegistryToken), { now: () => 1 });
    await sl.get(createWalletToken).call(new CreateWalletParams({ ...identity, pin }));
  }
}

async function openAll(): Promise<string[]> {
  const addresses: string[] = [];
  for (const { id } of sl.get(walletRegistryToken).all) {
    const opened = await sl.get(switchActiveWalletToken).call(id);
    // A wallet that doesn't open, or has no address, becomes 'none' instead of being left out. The
    // list keeps one entry for each wallet in the registry's order, so a caller can compare it
    // whole with an earlier one.
    addresses.push((opened.ok && (await openAddress())) || 'none');
  }
  return addresses;
}

/** As the lock screen does. False: it opens nothing. */
async function unlock(pin: string): Promise<boolean> {
  const session = sl.get(walletSessionManagerToken);
  // Locks and waits for pending closes before it looks at the PIN, so no wallet of the former
  // profile is still closing when another profile is activated.
  session.lock();
  await session.pendingCloses;
  const match = await sl.get(profileVaultToken).resolve(pin);
  if (match) {
    await sl.get(profileSwitcherToken).activate(match.profileId);
    session.recordPinEntered(session.lockGeneration);
  }
  // True for the duress PIN as well as the real one: it says that some profile opened, not which.
  return match !== null;
}

/** What someone does who tries everything, until the host is gone. */
export async function keepChanging(): Promise<never> {
  const duress = sl.get(duressServiceToken);
  for (;;) {
    // Read anew in each round, because the step before may have changed the state and the decoys.
    const { decoys, state } = await duress.status();
    const walletIds = new Set(duress.mirrorable().map(({ id }) => id));
    const options = { turnOffBiometrics: false };
    // Only steps that fit the state are on offer: setting up from none, turning on or deleting
    // from off, and four kinds of change from on. A decoy is removed only while there is more than
    // one. The last step enters the duress profile and comes back with the real PIN.
    const steps = {
      none: [() => duress.enable({ ...options, pin: duressPin, walletIds })],
      off: [() => duress.turnOn(duressPin, options), () => duress.deleteDecoys()],
      on: [
        () => duress.turnOff(),
        () => duress.addDecoy(CoinType.tron),
        async () => decoys.length > 1 && duress.removeDecoy(decoys.at(-1)?.id ?? ''),
        async () => (await unlock(duressPin)) && unlock(pin),
      ],
    }[state];
    // Each step is equally likely: with four on offer, a random 0.6 gives floor(2.4) = 2, which is
    // the removal of a decoy.
    await steps[Math.floor(Math.random() * steps.length)]?.();
  }
}

/** What no profile owns. */
export async function findRemains(dataFolder: string): Promise<string[]> {
  const index = await sl.get(profileIndexStoreToken).read();
  const preferences = sl.get(profilePreferencesToken);
  const decoys = index.descendantsOf(ProfileId.real);
  // Each profile has its own view of the preferences, so the wallets of the decoys are found
  // without unlocking anything.
  const lists = [ProfileId.real, ...decoys].map((id) => new WalletRegistry(preferences.view(id)).all);
  const owners = [...decoys, ...lists.flat().map(({ id }) => id)];
  const { withFilePath, withPassword } = await sl.get(secureStorageToken).storedWallets();
  // Gathers names from the secure storage, the folders and the preference keys. The profiles
  // folder may not exist, and counts as empty then.
  const names = [
    ...withFilePath,
    ...withPassword,
    ...(await readdir(join(dataFolder, 'support'))).filter((name) => /^wallet_/.test(name)),
    ...(await readdir(join(dataFolder, 'support/profiles')).catch(() => [])),
    ...(await readdir(join(dataFolder, 'databases'))).filter((name) => /^profile_/.test(name)),
    ...[...sl.get(deviceToken).preferences.getKeys()].filter((key) => /^profile\./.test(key)),
  ];
  // Ids are parts of longer names, so a match anywhere counts: with an owner a1, wallet_a1 is
  // owned and wallet_b2 is a remnant.
  return names.filter((name) => !owners.some((owner) => name.includes(owner)));
}
