/*
 * Runs `ProfileUnlock.standalone` over storage on a fake device, with no PIN entered: each
 * `PinMatch` is made by hand. A test that needs a second profile writes it with an index store of
 * its own over the same storage, so the unlock finds that index when it reads. The tests cover
 * what is remembered, what a failed write does, and loading without a switcher.
 */
import { expect, test, vi } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { PinMatch } from '../profile/pin_match';
import { ProfileIndex } from '../profile/profile_index';
import { ProfileIndexStore } from '../profile/profile_index_store';
import { PinHasher } from '../security/pin_hasher';
import { SecureStorage } from '../storage/secure_storage';
import { ProfileUnlock } from './profile_unlock';

const decoy = '0123456789ab';

test('the profile of the last PIN is remembered, with a biometric flag of its own', async () => {
  const storage = new SecureStorage(createFakeDevice());
  const indexStore = new ProfileIndexStore(storage);
  const unlock = ProfileUnlock.standalone(new PinHasher(), storage);
  expect(await unlock.lastPinProfile()).toBe('real');

  await indexStore.write(ProfileIndex.initial.withChild(decoy, 'real', 1));
  const match = new PinMatch({ slot: 1, profileId: decoy });
  await unlock.rememberPin(match);
  expect(await unlock.lastPinProfile()).toBe(decoy);

  // The spy comes after the first `rememberPin`, so it sees only the next two. Slot 1 is already
  // the last one and slot 2 has no entry in the index, so both times the index comes back
  // unchanged and nothing is written.
  const write = vi.spyOn(storage, 'write');
  await unlock.rememberPin(match);
  await unlock.rememberPin(new PinMatch({ slot: 2, profileId: decoy }));
  expect(write).not.toHaveBeenCalled();

  await storage.setBiometricEnabled('primary', true);
  expect([await unlock.biometricsEnabled('real'), await unlock.biometricsEnabled(decoy)]).toEqual([
    true,
    false,
  ]);
});

test('a full disk keeps a PIN from its wallets only where a finger would open those of another one', async () => {
  const device = createFakeDevice();
  const storage = new SecureStorage(device);
  await new ProfileIndexStore(storage).write(ProfileIndex.initial.withChild(decoy, 'real', 1));
  const unlock = ProfileUnlock.standalone(new PinHasher(), storage);
  const remember = () => unlock.rememberPin(new PinMatch({ slot: 1, profileId: decoy }));
  // Only writes fail. Reads have to go on working, since `rememberPin` reads the last profile and
  // its biometric flag to decide whether the error may be swallowed.
  const fillDisk = (isFull: boolean) => {
    device.secretStore.fail = (operation) => (isFull && operation === 'write' ? new Error('ENOSPC') : null);
  };
  // The last PIN is still that of 'real', whose biometrics are off, so the failed write is only
  // logged. Once the flag is on, a finger would open 'real' after the decoy's PIN was entered, and
  // the same failure is thrown.
  fillDisk(true);
  await remember();
  fillDisk(false);
  await storage.setBiometricEnabled('primary', true);
  fillDisk(true);
  await expect(remember()).rejects.toThrow();
});

test('without a switcher only the loaded profile opens', async () => {
  const unlock = ProfileUnlock.standalone(new PinHasher(), new SecureStorage(createFakeDevice()));
  await unlock.load('real');
  await expect(unlock.load(decoy)).rejects.toThrow('no profile switcher: only the loaded profile opens');
});
