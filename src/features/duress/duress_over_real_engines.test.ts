/*
 * Checks over engines on a local host that decoys have addresses of their own and leave the real
 * wallets as they were. Each test gets a new host, and a fake device passes the link to it on to
 * the app's services. The test creates real wallets, notes their addresses, sets up the decoys,
 * and then unlocks with each PIN to compare what opens. Only one profile is active at a time, so
 * addresses and phrases are noted before the switch that hides them.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { createWalletToken } from '#/core/lifecycle/add/create_wallet';
import { CreateWalletParams } from '#/core/lifecycle/add/create_wallet_params';
import { newWalletIdentity } from '#/core/lifecycle/add/new_wallet_identity';
import { switchActiveWalletToken } from '#/core/lifecycle/switch/switch_active_wallet';
import { profileVaultToken } from '#/core/profile/profile_vault';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { profileSwitcherToken } from '#/core/session/profile_switcher';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { init } from '#/injection_container';
import { initPageServices } from '#/page_services';
import { HostEngines } from '#/platform/engines/host_engines';
import { createFakeDevice } from '#/platform/fake_device';
import { HostFileSystem } from '#/platform/files/host_file_system';
import { sl } from '#/toolkit/locator';
import { type LocalHost, startLocalHost } from '../../../host/testing/local_host';
import { duressServiceToken } from './domain/duress_service';
import { initDuressService } from './init_duress_service';

let host: LocalHost;
beforeEach(async () => {
  host = await startLocalHost();
  const link = await host.connect();
  // Has to come before the two registrations below: `initDuressService` fetches the device and the
  // core services as soon as it runs.
  await init(createFakeDevice({ engines: new HostEngines(link), files: new HostFileSystem(link) }));
  sl.registerOnce(initPageServices);
  sl.registerOnce(initDuressService);
});
// The order matters: locking starts to close the open wallet, `pendingCloses` waits for that, and
// only then may the host go that the engines run on.
afterEach(async () => {
  sl.get(walletSessionManagerToken).lock();
  await sl.get(walletSessionManagerToken).pendingCloses;
  await host.stop();
  sl.reset();
});

const pin = '111111';
const duressPin = '222222';

const session = () => sl.get(walletSessionManagerToken);
const openAddress = () => session().wallet?.getAddress();

/**
 * Opens the wallets of the active profile one after another and leaves the last one open. The map
 * goes by coin, so it needs at most one wallet per coin; a second would replace the first.
 */
async function openEach(): Promise<Map<string, string | undefined>> {
  const addresses = new Map<string, string | undefined>();
  for (const { coin, id } of sl.get(walletRegistryToken).all) {
    await sl.get(switchActiveWalletToken).call(id);
    addresses.set(coin.name, await openAddress());
  }
  return addresses;
}

/** As an unlock does. */
async function unlock(pin: string): Promise<void> {
  session().lock();
  // Waits until the old profile's wallet is closed before another profile becomes active.
  await session().pendingCloses;
  const match = await sl.get(profileVaultToken).resolve(pin);
  await sl.get(profileSwitcherToken).activate(match?.profileId ?? '');
  // Reads the generation after the lock above, so the PIN counts for the present lock and not for
  // an earlier one.
  session().recordPinEntered(session().lockGeneration);
}

test('decoys of four engines are wallets of their own, and the real ones stay what they were', async () => {
  for (const coin of [CoinType.zano, CoinType.monero, CoinType.zcash, CoinType.bitcoin]) {
    const identity = newWalletIdentity(coin, sl.get(walletRegistryToken), { now: () => 1 });
    const params = new CreateWalletParams({ ...identity, pin: pin });
    expect(await sl.get(createWalletToken).call(params)).toMatchObject({ ok: true });
  }
  const addresses = await openEach();
  const duress = sl.get(duressServiceToken);
  const walletIds = new Set(duress.mirrorable().map(({ id }) => id));
  // Noted to show that the set-up, which creates wallets in the same engines, leaves the open
  // wallet open and unchanged.
  const [isOpen, open] = [session().walletId, await openAddress()];
  await duress.enable({ pin: duressPin, turnOffBiometrics: false, walletIds });
  expect([session().walletId, await openAddress()]).toEqual([isOpen, open]);
  const { decoys } = await duress.status();
  const phrases = new Map<string, string>();
  // Collects the phrases while the real profile is active. After the unlock below, the open decoy
  // must show the same one, so the preview and the wallet agree.
  for (const { coin, id } of decoys) {
    phrases.set(coin.name, (await duress.decoyKeyMaterial(id)).seed);
  }

  await unlock(duressPin);
  const decoyAddresses = await openEach();
  // Compares lists, so the decoys must also come in the same order in the status and in their own
  // registry.
  expect([...decoyAddresses]).toEqual(decoys.map(({ coin, receiveAddress }) => [coin.name, receiveAddress]));
  expect([...decoyAddresses.values()].filter((address) => [...addresses.values()].includes(address))).toEqual(
    [],
  );
  expect((await session().wallet?.getKeyMaterial())?.seed).toBe(
    phrases.get(session().wallet?.coin.name ?? ''),
  );

  await unlock(pin);
  expect(await openEach()).toEqual(addresses);
}, 120_000);
