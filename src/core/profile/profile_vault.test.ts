/*
 * Checks which profile a PIN opens, how attempts are counted, and that a check shows nothing about
 * duress PINs. A PIN opens a profile only when two things agree: the record in its slot matches,
 * and the index names a profile for that slot. Tests therefore write slots and index separately to
 * reach the states in between. Each starts on a fresh device with the app PIN 111111 in slot 0.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { AuthException } from '../error/exceptions';
import { PinHasher } from '../security/pin_hasher';
import { SecureStorage } from '../storage/secure_storage';
import { ActiveProfile } from './active_profile';
import { PinMatch } from './pin_match';
import { ProfileIndex } from './profile_index';
import { ProfileIndexStore } from './profile_index_store';
import { ProfileVault } from './profile_vault';

const decoy = '0123456789ab';
const innerDecoy = 'ba9876543210';

let device: FakeDevice;
let storage: SecureStorage;
let indexStore: ProfileIndexStore;
let activeProfile: ActiveProfile;
let vault: ProfileVault;

beforeEach(async () => {
  device = createFakeDevice();
  storage = new SecureStorage(device);
  indexStore = new ProfileIndexStore(storage);
  activeProfile = new ActiveProfile();
  vault = new ProfileVault({ storage, indexStore, activeProfile, hasher: new PinHasher() });
  await vault.writeSlot(0, '111111');
});

/** The duress PIN 222222 opens the decoy profile. */
async function addDecoy(): Promise<void> {
  await vault.writeSlot(1, '222222');
  await indexStore.write(ProfileIndex.initial.withChild(decoy, 'real', 1));
}

const failures = () => device.secretStore.secrets.get('pin_attempt_state_v1') ?? null;
/**
 * Compared as text with the stored secret, so the order of the fields matters.
 */
const failed = (count: number) => JSON.stringify({ version: 1, failures: count });

test('each PIN opens its profile, a freed one none', async () => {
  await addDecoy();
  expect(await vault.resolve('111111')).toEqual(new PinMatch({ slot: 0, profileId: 'real' }));
  expect(await vault.resolve('222222')).toEqual(new PinMatch({ slot: 1, profileId: decoy }));
  expect(await vault.resolve('333333')).toBeNull();

  // The index still gives slot 1 to the decoy; only the record changes. Freeing keeps the count,
  // so the failure of 333333 stays at 1 and the freed PIN makes it 2.
  await vault.freeSlot(1);
  expect(failures()).toBe(failed(1));
  expect(await vault.resolve('222222')).toBeNull();
  expect(failures()).toBe(failed(2));
});

test('a PIN that was left in a slot without a profile opens nothing and can be chosen again', async () => {
  await vault.writeSlot(1, '222222');
  expect(await vault.resolve('222222')).toBeNull();
  expect(failures()).toBe(failed(1));
  expect(await vault.clash('222222')).toBeNull();
  // Slots 1 and 2 now hold the same PIN. Slot 1 matches but has no profile, so the search goes on
  // to slot 2.
  await vault.writeSlot(2, '222222');
  await indexStore.write(ProfileIndex.initial.withChild(decoy, 'real', 2));
  expect((await vault.resolve('222222'))?.profileId).toBe(decoy);
});

test('of two slots with the same PIN the lower one opens', async () => {
  await addDecoy();
  await indexStore.write((await indexStore.read()).withChild(innerDecoy, decoy, 2));
  await vault.writeSlot(2, '222222');
  expect((await vault.resolve('222222'))?.profileId).toBe(decoy);
});

test('the loaded profile is proven by its own PIN only', async () => {
  await addDecoy();
  // The PIN matches slot 1, but that profile isn't the loaded one, so it counts as a failure like
  // a wrong PIN.
  expect(await vault.verifyLoaded('222222')).toBe(false);
  expect(failures()).toBe(failed(1));
  expect(await vault.verifyLoaded('111111')).toBe(true);
  expect(failures()).toBeNull();

  activeProfile.id = decoy;
  expect(await vault.verifyLoaded('111111')).toBe(false);
  expect(await vault.verifyLoaded('222222')).toBe(true);
});

test('a taken PIN is found, and asking for it is never free', async () => {
  await addDecoy();
  expect(await vault.clash('111111')).toBe(0);
  expect(await vault.clash('222222')).toBe(1);
  expect(await vault.clash('333333')).toBeNull();
  // Two of the three questions found a slot and still counted.
  expect(failures()).toBe(failed(3));
});

test('every check costs three derivations, whatever the slots hold', async () => {
  const derive = vi.spyOn(crypto.subtle, 'deriveBits');
  const costs = async () => {
    const counts: number[] = [];
    const checks = ['111111', '333333'].flatMap((pin) => [
      () => vault.resolve(pin),
      () => vault.verifyLoaded(pin),
      () => vault.clash(pin),
    ]);
    for (const check of checks) {
      derive.mockClear();
      await check();
      counts.push(derive.mock.calls.length);
      // Runs after the count is taken, so nothing it does is added to the cost of a check.
      await storage.pinAttempts.replaceCredentials(async () => {});
    }
    // A set leaves one number only if all six checks cost the same.
    return [...new Set(counts)];
  };
  try {
    // Only slot 0 has a record here; the burn record stands in for the other two.
    expect(await costs()).toEqual([3]);
    await vault.ensureDummySlots();
    expect(await costs()).toEqual([3]);
    await addDecoy();
    expect(await costs()).toEqual([3]);
    activeProfile.id = innerDecoy; // No PIN opens it.
    expect(await costs()).toEqual([3]);
  } finally {
    // The spy sits on the global `crypto.subtle` and would reach into later tests if a failed
    // expectation left it there.
    derive.mockRestore();
  }
});

test('decoy slots get records that no PIN tells from real ones, and keep the PINs that they have', async () => {
  const { secrets } = device.secretStore;
  await addDecoy();
  const duressRecord = secrets.get('pin_hash_s1');
  await vault.ensureDummySlots();
  expect(secrets.get('pin_hash_s1')).toBe(duressRecord);
  // Keeps only the separators and the padding, so "ab$c=" becomes "..$.=": records must agree in
  // layout and in the length of each part.
  const shape = (record = '') => record.replace(/[^$=]/g, '.');
  expect(shape(secrets.get('pin_hash_s2'))).toBe(shape(duressRecord));
});

test('the app PIN is never freed, and there are three slots', async () => {
  await expect(vault.freeSlot(0)).rejects.toThrow('slot 0 is the app PIN');
  // Slot 3 passes the check for the app PIN and is refused by the lookup of its name.
  await expect(vault.freeSlot(3)).rejects.toThrow('not a PIN slot');
  await expect(vault.writeSlot(3, '222222')).rejects.toThrow('not a PIN slot');
});

test('an unreadable slot is an error, not a wrong PIN', async () => {
  // Only slot 2 fails, and the PIN would match slot 0. All records are read before any is
  // compared, so one failure ends the whole check.
  device.secretStore.fail = (_, key) => (key === 'pin_hash_s2' ? new Error('locked') : null);
  await expect(vault.resolve('111111')).rejects.toEqual(
    new AuthException('Unable to check your PIN. Please try again.'),
  );
});
