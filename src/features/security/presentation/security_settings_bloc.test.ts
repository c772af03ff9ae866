/*
 * Tests the security settings bloc with the real storage, vault and session classes over a fake
 * device. Before each test two profiles are stored, each opened by its own PIN: the primary one in
 * slot 0 and a decoy in slot 1. Calling launch again builds new objects over the same device,
 * which shows what was really stored and not just held in memory. The active profile, the session
 * and the losses are shared between launches, so a test can lock or switch profiles under a
 * running bloc.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ActiveProfile } from '#/core/profile/active_profile';
import { BiometricPreference } from '#/core/profile/biometric_preference';
import { ProfileIndex } from '#/core/profile/profile_index';
import { ProfileIndexStore } from '#/core/profile/profile_index_store';
import { ProfileVault } from '#/core/profile/profile_vault';
import { BiometricAuth } from '#/core/security/biometric_auth';
import { PinHasher } from '#/core/security/pin_hasher';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { SecureStorage } from '#/core/storage/secure_storage';
import { StorageLosses } from '#/core/storage/storage_losses';
import { StorageMessages } from '#/l10n/storage_messages';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import { SecuritySettingsBloc } from './security_settings_bloc';
import {
  SecurityBiometricToggled,
  SecurityChangePinSubmitted,
  SecurityLoadRequested,
} from './security_settings_event';

const decoy = '0123456789ab';
const [pin, duressPin, newPin] = ['111111', '222222', '333333'];

let device: FakeDevice;
let activeProfile: ActiveProfile;
let session: WalletSessionManager;
let losses: StorageLosses;

beforeEach(async () => {
  device = createFakeDevice();
  activeProfile = new ActiveProfile();
  session = new WalletSessionManager();
  // The PIN counts for the current lock generation, so the tests start unlocked and session.lock()
  // can end that.
  session.recordPinEntered(session.lockGeneration);
  losses = new StorageLosses();
  const { storage, vault } = launch();
  await vault.writeSlot(0, pin);
  await vault.writeSlot(1, duressPin);
  // Ties slot 1 to the decoy profile, so that the second PIN resolves to it.
  await new ProfileIndexStore(storage).write(ProfileIndex.initial.withChild(decoy, 'real', 1));
});

/** The app as it starts over what the device has stored. */
function launch() {
  const storage = new SecureStorage(device);
  const indexStore = new ProfileIndexStore(storage);
  const vault = new ProfileVault({ storage, indexStore, activeProfile, hasher: new PinHasher() });
  const biometrics = new BiometricPreference(new BiometricAuth(device.localAuth), storage, vault);
  const bloc = new SecuritySettingsBloc({ biometrics, storage, session, vault, losses });
  return { storage, vault, bloc };
}

type Pins = Partial<{ currentPin: string; newPin: string; confirmPin: string }>;

async function change(bloc: SecuritySettingsBloc, pins: Pins = {}) {
  // The confirmation follows the new PIN unless it is given: newPin '222222' is confirmed with
  // '222222', while confirmPin '333334' alone meets the new PIN '333333'. The spread has to come
  // last for that.
  const submitted = { currentPin: pin, newPin, confirmPin: pins.newPin ?? newPin, ...pins };
  bloc.add(new SecurityChangePinSubmitted(submitted));
  // The bloc must be working as soon as add returns; otherwise the wait below would end at once
  // with the old state.
  expect(bloc.state.status).toBe('working');
  await vi.waitUntil(() => bloc.state.status !== 'working');
  return bloc.state;
}

/** Of these PINs, those that open the app after its next start. */
async function openingPins(...pins: readonly string[]): Promise<string[]> {
  const opening: string[] = [];
  for (const candidate of pins) {
    // Each candidate gets a fresh launch, so only stored data can let it in.
    if (await launch().vault.resolve(candidate)) {
      opening.push(candidate);
    }
  }
  return opening;
}

// The second change goes from '333333' to '333333', as the default new PIN is by then the current
// one.
test('only the new PIN opens the profile; the same one again is accepted too', async () => {
  const { bloc } = launch();
  expect(await change(bloc)).toMatchObject({ status: 'success', errorMessage: null });
  expect(await openingPins(pin, newPin, duressPin)).toEqual([newPin, duressPin]);
  expect(await change(bloc, { currentPin: newPin })).toMatchObject({ status: 'success' });
});

// The PIN of the other profile is refused exactly like an unknown one, so the answer doesn't
// reveal that it opens something. The null message is right there: the page words that error
// itself.
test.each<[pins: Pins, securityError: string, errorMessage: string | null]>([
  [{ currentPin: '999999' }, 'currentPinIncorrect', null],
  [{ currentPin: duressPin }, 'currentPinIncorrect', null],
  [{ newPin: '12345a' }, 'pinFormat', 'Enter a 6-digit PIN'],
  [{ confirmPin: '333334' }, 'pinFormat', 'PINs do not match'],
  [{ newPin: duressPin }, 'pinTaken', 'Choose a different PIN.'],
])('%o is refused as %s, and the old PIN stays', async (pins, securityError, errorMessage) => {
  const state = await change(launch().bloc, pins);
  expect(state).toMatchObject({ status: 'loaded', securityError, errorMessage });
  // The refused new PINs are tried too, so a change that was stored despite the refusal would show
  // up.
  expect(await openingPins(pin, newPin, '12345a', '333334')).toEqual([pin]);
});

test('in a decoy profile its own PIN changes, and the real one is taken', async () => {
  // The bloc works on the active profile, so here the PIN in slot 1 is the current one.
  activeProfile.id = decoy;
  const { bloc } = launch();
  expect(await change(bloc, { currentPin: duressPin, newPin: pin })).toMatchObject({
    securityError: 'pinTaken',
  });
  expect(await change(bloc, { currentPin: duressPin })).toMatchObject({ status: 'success' });
  expect((await launch().vault.resolve(newPin))?.profileId).toBe(decoy);
  expect(await openingPins(pin, duressPin)).toEqual([pin]);
});

test('wrong PINs bring a wait, which holds for the right one', async () => {
  const { bloc } = launch();
  // Four wrong tries bring no wait; the fifth brings one of a second.
  for (let tries = 1; tries < 5; tries += 1) {
    expect((await change(bloc, { currentPin: '999999' })).pinCooldown).toBeNull();
  }
  const fifth = await change(bloc, { currentPin: '999999' });
  expect([fifth.securityError, fifth.pinCooldown?.secondsLeft]).toEqual(['currentPinIncorrect', 1]);
  // The right PIN during the wait gets neither an error nor a success, only the remaining time.
  const early = await change(bloc);
  expect([early.securityError, early.errorMessage, early.pinCooldown?.secondsLeft]).toEqual([null, null, 1]);
});

// Each round lets one more write through than the round before, until a change gets through whole.
// So the storage fails once at every write the change makes.
test('an app that ends at any write leaves the old PIN or the new one, and never none', async () => {
  const found: string[] = [];
  for (let survived = 0; found.at(-1) !== `${newPin} success`; survived += 1) {
    // Each round begins with the old PIN in slot 0. The failure is lifted by then, so this write
    // isn't counted.
    await launch().vault.writeSlot(0, pin);
    let writes = 0;
    device.secretStore.fail = (operation) => {
      // Counts the failing write too: with survived at 0 the first one fails, at 1 the second.
      // From then on every operation fails, reads included, as if the app had ended there.
      writes += Number(operation === 'write' || operation === 'delete');
      return writes > survived ? new SecretStoreError('ENOSPC', 'no space') : null;
    };
    const { status } = await change(launch().bloc);
    device.secretStore.fail = () => null;
    // The PINs are joined by commas, so two that open would give '111111,333333 …' and none would
    // leave the front empty. Neither is in the expected set.
    found.push(`${await openingPins(pin, newPin)} ${status}`);
  }
  expect(found).toContain(`${pin} loaded`);
  expect(new Set(found)).toEqual(new Set([`${pin} loaded`, `${newPin} success`]));
});

test('a lock while the PINs are being checked leaves the old one', async () => {
  const { bloc, vault } = launch();
  const clash = vault.clash.bind(vault);
  vi.spyOn(vault, 'clash').mockImplementation((pin) => {
    // Locks and switches the profile in the middle of the change, after it began with a valid
    // session.
    session.lock();
    activeProfile.id = decoy;
    return clash(pin);
  });
  expect(await change(bloc)).toMatchObject({ errorMessage: 'Unable to change your PIN. Please try again.' });
  expect(await openingPins(pin, duressPin, newPin)).toEqual([pin, duressPin]);
});

test('a second change does not disturb the first', async () => {
  const { bloc } = launch();
  // Not awaited: change runs up to its first await, so the first event is already being worked on
  // when the second is added.
  const first = change(bloc);
  bloc.add(new SecurityChangePinSubmitted({ currentPin: pin, newPin: '444444', confirmPin: '444444' }));
  expect(bloc.state.errorMessage).toBe('A PIN change is already in progress. Please try again.');
  expect(await first).toMatchObject({ status: 'success' });
  expect(await openingPins(pin, newPin, '444444')).toEqual([newPin]);
});

test('biometric unlock follows the answer to the prompt, and belongs to the loaded profile', async () => {
  activeProfile.id = decoy;
  const { bloc, storage } = launch();
  const toggle = async (enabled: boolean) => {
    bloc.add(new SecurityBiometricToggled({ enabled }));
    // A timer fires after the pending promise callbacks, so the toggle has settled by then,
    // whether or not it changed the state.
    await new Promise((resolve) => setTimeout(resolve));
    // What the bloc shows and what is stored, side by side, because the two must agree.
    return [bloc.state.biometricEnabled, await storage.isBiometricEnabled(decoy)];
  };
  bloc.add(new SecurityLoadRequested());
  await vi.waitUntil(() => bloc.state.status === 'loaded');
  expect(bloc.state).toMatchObject({ biometricKind: 'fingerprint', biometricEnabled: false });

  device.localAuth.answer = false;
  expect(await toggle(true)).toEqual([false, false]);
  device.localAuth.answer = true;
  expect(await toggle(true)).toEqual([true, true]);
  expect(await storage.isBiometricEnabled('primary')).toBe(false);

  // Only writes fail here. Switching off can't be stored, so the bloc keeps showing it as on and
  // the loss is recorded for the user.
  device.secretStore.fail = (operation) =>
    operation === 'write' ? new SecretStoreError('ENOSPC', 'no space') : null;
  expect(await toggle(false)).toEqual([true, true]);
  expect(losses.first).toBe(StorageMessages.notSaved);
  device.secretStore.fail = () => null;
  expect(await toggle(false)).toEqual([false, false]);

  session.lock();
  expect(await toggle(true)).toEqual([false, false]);
  // One prompt was declined and one accepted. Switching off asks for none, and neither does
  // switching on after the lock.
  expect(device.localAuth.requests).toHaveLength(2);
});

test('a prompt that is answered after the app has locked switches nothing on', async () => {
  const { bloc, storage } = launch();
  bloc.add(new SecurityBiometricToggled({ enabled: true }));
  // Comes after the toggle was added and before its outcome is handled, so the prompt is counted
  // but its answer no longer applies.
  session.lock();
  await new Promise((resolve) => setTimeout(resolve));
  expect(device.localAuth.requests).toHaveLength(1);
  expect(await storage.isBiometricEnabled('primary')).toBe(false);
});
