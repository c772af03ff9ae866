/*
 * Tries the clean-up of leftover decoy profiles on a fake secret store that has outlived the
 * wallets. `forget` passes the shared index store and vault on, so a test only chooses whether the
 * real profile has wallets, and `leaveDecoyBehind` plants what an earlier install can leave. What
 * `vault.resolve` answers shows which PINs still open a profile.
 */
import { beforeEach, expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { PinHasher } from '../security/pin_hasher';
import { SecureStorage } from '../storage/secure_storage';
import { ActiveProfile } from './active_profile';
import { forgetProfilesOfPreviousInstall } from './forget_profiles_of_previous_install';
import { ProfileIndex } from './profile_index';
import { ProfileIndexStore } from './profile_index_store';
import { ProfileVault } from './profile_vault';

const decoy = '0123456789ab';

let device: FakeDevice;
let indexStore: ProfileIndexStore;
let vault: ProfileVault;
let forget: (realProfileHasWallets: boolean) => Promise<boolean>;

beforeEach(() => {
  device = createFakeDevice();
  const storage = new SecureStorage(device);
  indexStore = new ProfileIndexStore(storage);
  vault = new ProfileVault({
    storage,
    indexStore,
    activeProfile: new ActiveProfile(),
    hasher: new PinHasher(),
  });
  forget = (realProfileHasWallets) =>
    forgetProfilesOfPreviousInstall({
      indexStore,
      realProfileHasWallets,
      storage,
      vault,
    });
});

async function leaveDecoyBehind(): Promise<void> {
  // PIN and index entry have to name the same slot, here 1: the PIN leads to the slot, and the
  // index says whose it is.
  await vault.writeSlot(1, '222222');
  await indexStore.write(ProfileIndex.initial.withChild(decoy, 'real', 1));
  device.secretStore.secrets.set(`wallet_biometric_${decoy}`, 'true');
}

test('a fresh install has nothing to forget, and nothing is written', async () => {
  expect(await forget(false)).toBe(false);
  expect([...device.secretStore.secrets]).toEqual([]);
});

test('decoy profiles stay as long as there may be wallets', async () => {
  await leaveDecoyBehind();
  expect(await forget(true)).toBe(false);
  expect((await vault.resolve('222222'))?.profileId).toBe(decoy);
});

test('what outlived the wallets is opened by no PIN any more, and told until it is erased', async () => {
  await vault.writeSlot(0, '111111');
  await leaveDecoyBehind();
  // Only the write to the PIN hash of slot 1 fails. Freeing the slot then throws, which is logged
  // and answered with false, and the decoy's PIN goes on working until a later run succeeds.
  device.secretStore.fail = (operation, key) =>
    operation === 'write' && key === 'pin_hash_s1' ? new Error('full') : null;
  expect(await forget(false)).toBe(false);
  expect((await vault.resolve('222222'))?.profileId).toBe(decoy);
  device.secretStore.fail = () => null;
  expect(await forget(false)).toBe(true);
  // The app PIN in slot 0 is gone as well, not just the decoy's.
  expect([await vault.resolve('111111'), await vault.resolve('222222')]).toEqual([null, null]);
  // The index still lists the decoy, so the answer stays true on each start until the caller has
  // erased it and the initial index is back.
  expect(await forget(false)).toBe(true);
  await indexStore.write(ProfileIndex.initial);
  expect(await forget(false)).toBe(false);
});
