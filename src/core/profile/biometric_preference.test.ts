import { beforeEach, expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { BiometricAuth } from '../security/biometric_auth';
import { SecureStorage } from '../storage/secure_storage';
import { BiometricPreference } from './biometric_preference';

const decoy = '0123456789ab';
let device: FakeDevice;
let storage: SecureStorage;
let loaded: string;
let preference: BiometricPreference;

beforeEach(() => {
  device = createFakeDevice();
  storage = new SecureStorage(device);
  loaded = 'primary';
  preference = new BiometricPreference(new BiometricAuth(device.localAuth), storage, () => loaded);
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
  expect(device.localAuth.requests).toEqual(
    Array.from({ length: 2 }, () => ({ reason: 'Confirm to enable biometric unlock' })),
  );
});

test('the flag belongs to the profile for which the prompt was shown', async () => {
  loaded = decoy;
  const enabled = preference.enable();
  loaded = 'primary';
  expect(await enabled).toBe(true);
  expect(await preference.isEnabled()).toBe(false);
  expect(await storage.isBiometricEnabled(decoy)).toBe(true);
});
