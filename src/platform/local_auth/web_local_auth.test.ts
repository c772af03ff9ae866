// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { FakePreferences } from '../preferences/fake_preferences';
import { LocalAuthError } from './local_auth';
import { WebLocalAuth } from './web_local_auth';

/** An authenticator that forgets its credential when told to, and a person who may refuse. */
const device = { credential: null as number | null, made: 0, refuses: false, verifies: true };

/**
 * Laid out as WebAuthn does it: 32 bytes of hash, one byte of flags, four of counter. The code
 * under test looks for 0x04 at index 32: 0x05 contains it, 0x01 does not.
 */
function authenticatorData(): ArrayBuffer {
  const bytes = new Uint8Array(37);
  bytes[32] = device.verifies ? 0x05 : 0x01;
  return bytes.buffer;
}

/**
 * Browsers use this one name for a refusal and for a timeout. Under another name the error would
 * come out as a `LocalAuthError` instead of false.
 */
function refusal(): DOMException {
  return new DOMException('The operation either timed out or was not allowed.', 'NotAllowedError');
}

const credentials = {
  async create() {
    if (device.refuses) {
      throw refusal();
    }
    // The count goes up with each registration, so a new credential never has the id of the one
    // before it.
    device.made += 1;
    device.credential = device.made;
    return {
      rawId: new Uint8Array([device.made]).buffer,
      response: { getAuthenticatorData: authenticatorData },
    };
  },
  async get({ publicKey }: CredentialRequestOptions) {
    // The id has been through the stored text and back, so a fault in encoding or decoding shows
    // up here as a refusal.
    const id = new Uint8Array(publicKey?.allowCredentials?.[0]?.id as ArrayBuffer)[0];
    if (device.refuses || id !== device.credential) {
      throw refusal();
    }
    return { response: { authenticatorData: authenticatorData() } };
  },
};

let auth: WebLocalAuth;
const ask = () => auth.authenticate({ reason: 'Confirm', biometricOnly: false });

beforeEach(() => {
  Object.assign(device, { credential: null, made: 0, refuses: false, verifies: true });
  vi.stubGlobal('navigator', { credentials });
  // A new store for each test, so nobody is enrolled at its start.
  const stored = new Map<string, string>();
  auth = new WebLocalAuth({
    getString: (key) => stored.get(key) ?? null,
    setString: async (key, value) => void stored.set(key, value),
  });
});

test('only the enrolled person is confirmed, and no refusal makes room for another', async () => {
  await expect(ask()).rejects.toThrow(LocalAuthError);
  expect([await auth.enrol(), await ask()]).toEqual([true, true]);
  device.refuses = true;
  expect([await ask(), await ask()]).toEqual([false, false]);
  device.refuses = false;
  expect(await ask()).toBe(true);
  // Deleted in the system's settings.
  device.credential = null;
  // The stored id 1 no longer matches any credential. It is kept all the same, so the answer stays
  // false and does not turn into "nobody is enrolled".
  expect([await ask(), await ask(), await ask()]).toEqual([false, false, false]);
  // The second registration makes id 2, which replaces the stored one.
  expect([await auth.enrol(), await ask()]).toEqual([true, true]);
});

test('whom a full disk keeps from being stored is accepted all the same', async () => {
  // Two warnings are expected: the user's id and the credential's id are each refused by the disk.
  vi.spyOn(console, 'warn').mockReturnValueOnce().mockReturnValueOnce();
  const preferences = new FakePreferences();
  preferences.fail = () => new Error('ENOSPC');
  auth = new WebLocalAuth(preferences);
  expect([await auth.enrol(), await ask()]).toEqual([true, true]);
});

test('a touch without a check of who touched does not count', async () => {
  device.verifies = false;
  expect(await auth.enrol()).toBe(false);
  // The unverified registration stored no credential, so there is still nobody to ask for.
  await expect(ask()).rejects.toThrow(LocalAuthError);
  device.verifies = true;
  await auth.enrol();
  device.verifies = false;
  expect(await ask()).toBe(false);
});

test("a biometric alone can't be promised, so it is never reported", async () => {
  // Enrolled first, so that a missing credential can't be the reason for the rejection.
  await auth.enrol();
  await expect(auth.authenticate({ reason: 'Confirm', biometricOnly: true })).rejects.toThrow(LocalAuthError);
});

test('a prompt that ran out while the app was away is shown again on return', async () => {
  await auth.enrol();
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  device.refuses = true;
  // The page is hidden, so this waits for it to come into sight before it asks.
  const answer = ask();
  const show = async () => {
    visibility.mockReturnValue('visible');
    document.dispatchEvent(new Event('visibilitychange'));
    // Hidden again before the prompt fails, so the failure counts as a prompt that ran out and the
    // loop waits for the next return.
    visibility.mockReturnValue('hidden');
    await new Promise((resolve) => setTimeout(resolve));
  };
  // This first return ends in a refusal out of sight; the second one, with `refuses` off, gives
  // the answer.
  await show();
  device.refuses = false;
  await show();
  expect(await answer).toBe(true);
});
