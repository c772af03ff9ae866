/*
 * Runs the biometric switch against a fake device, with the app's own storage, index store and
 * vault in between. A test picks the loaded profile through the shared `activeProfile` and the
 * person's answer through `device.localAuth`, then reads the flags back from the storage.
 * `beforeEach` builds everything anew, so neither flags nor recorded requests pass from one test
 * to the next.
 */
import { beforeEach, expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { BiometricAuth } from '../security/biometric_auth';
import { PinHasher } from '../security/pin_hasher';
import { SecureStorage } from '../storage/secure_storage';
import { ActiveProfile } from './active_profile';
import { BiometricPreference } from './biometric_preference';
import { ProfileIndex } from './profile_index';
import { ProfileIndexStore } from './profile_index_store';
import { ProfileVault } from './profile_vault';

const decoy = '0123456789ab';
let device: FakeDevice;
let storage: SecureStorage;
let activeProfile: ActiveProfile;
let indexStore: ProfileIndexStore;
let preference: BiometricPreference;

beforeEach(() => {
  device = createFakeDevice();
  storage = new SecureStorage(device);
  activeProfile = new ActiveProfile();
  indexStore = new ProfileIndexStore(storage);
  const vault = new ProfileVault({ storage, indexStore, activeProfile, hasher: new PinHasher() });
  preference = new BiometricPreference(new BiometricAuth(device.localAuth), storage, vault);
});

test('only a confirmation switches it on, and none is asked for to switch it off', async () => {
  device.localAuth.answer = false;
  expect(await preference.enable()).toBe(false);
  expect(await preference.isEnabled()).toBe(false);
  device.localAuth.answer = true;
  expect(await preference.enable()).toBe(true);
  expect(await preference.isEnabled()).toBe(true);
  await preference.disable();
  expect(await preference.isEnabled()).toBe(false);
  // Two requests for three calls: both calls of `enable` asked, the refused one too, and `disable`
  // added none.
  expect(device.localAuth.requests).toEqual(
    Array.from({ length: 2 }, () => ({ reason: 'Confirm to enable biometric unlock' })),
  );
});

test('the flag belongs to the profile for which the prompt was shown', async () => {
  activeProfile.id = decoy;
  const enabled = preference.enable();
  // `enable` has read the loaded id before its first await, so this change, made while the prompt
  // is open, can't redirect the flag to the real profile.
  activeProfile.id = 'real';
  expect(await enabled).toBe(true);
  expect(await preference.isEnabled()).toBe(false);
  expect(await storage.isBiometricEnabled(decoy)).toBe(true);
});

test('decoys follow their owner, never the other way round', async () => {
  const innerDecoy = 'ba9876543210';
  const index = ProfileIndex.initial.withChild(decoy, 'real', 1).withChild(innerDecoy, decoy, 2);
  await indexStore.write(index);
  // The real profile's flag is kept under `primary`, a decoy's under its own id.
  const flags = () => Promise.all(['primary', decoy, innerDecoy].map((id) => storage.isBiometricEnabled(id)));
  await preference.enable();
  expect(await flags()).toEqual([true, true, true]);
  activeProfile.id = decoy;
  await preference.disable();
  // Switched off from the outer decoy, it goes off for that one and for `innerDecoy` below it,
  // while the real profile above keeps its flag.
  expect(await flags()).toEqual([true, false, false]);
});
