/*
 * Checks how the biometric gate turns the device's answers into a kind, an availability or a
 * refusal. A fake device is set up first, the call is made, and the result is compared together
 * with the lines logged on the way. The log sink is global to `AppLogger`, so it is installed
 * before a test and reset after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeLocalAuth } from '#/platform/local_auth/fake_local_auth';
import { type BiometricType, LocalAuthError } from '#/platform/local_auth/local_auth';
import { AppLogger } from '../utils/logger';
import { BiometricAuth, type BiometricKind } from './biometric_auth';

let localAuth: FakeLocalAuth;
let auth: BiometricAuth;
let lines: string[];

beforeEach(() => {
  localAuth = new FakeLocalAuth();
  localAuth.isEnrolled = true;
  auth = new BiometricAuth(localAuth);
  lines = [];
  AppLogger.init(({ message }) => lines.push(message));
});

afterEach(() => AppLogger.init());

// A face wins over a fingerprint when both exist, and any other sensor, such as an iris scanner,
// is shown as a fingerprint.
test.each<[BiometricType[], BiometricKind]>([
  [['fingerprint', 'face'], 'face'],
  [['iris'], 'fingerprint'],
  [[], 'none'],
])('a device with %j shows %j', async (biometrics, kind) => {
  localAuth.biometrics = biometrics;
  expect(await auth.kind()).toBe(kind);
  expect(await auth.isAvailable()).toBe(kind !== 'none');
});

test('no biometric-only prompt is offered where the device also takes its own PIN', async () => {
  localAuth.canAskForBiometricOnly = false;
  expect(await auth.isAvailable()).toBe(true);
  expect(await auth.isAvailable({ biometricOnly: true })).toBe(false);
});

test('nothing runs behind the gate before the confirmation', async () => {
  const action = vi.fn(async () => 'opened');
  const refusal = 'AuthException: Biometric authentication failed or was cancelled.';
  localAuth.answer = false;
  await expect(auth.gate(action).catch(String)).resolves.toBe(refusal);
  localAuth.answer = new LocalAuthError('locked out');
  await expect(auth.gate(action).catch(String)).resolves.toBe(refusal);
  expect(action).not.toHaveBeenCalled();
  // Only the device error is logged. A plain "no" is an ordinary answer, though the caller of
  // `gate` sees the same exception for both.
  expect(lines).toEqual(['Biometric authentication error: LocalAuthError: locked out']);

  localAuth.answer = true;
  expect(await auth.gate(action)).toBe('opened');
  expect(localAuth.requests.at(-1)).toEqual({
    reason: 'Authenticate to unlock your wallet',
    biometricOnly: false,
  });
});

test('a device that fails has no biometrics; our own mistakes are not hidden', async () => {
  // Both methods have to fail, because `isAvailable` asks the first and `kind` the second.
  const failWith = (error: Error) => {
    vi.spyOn(localAuth, 'isDeviceSupported').mockRejectedValue(error);
    vi.spyOn(localAuth, 'availableBiometrics').mockRejectedValue(error);
  };
  failWith(new LocalAuthError('no service'));
  expect([await auth.isAvailable(), await auth.kind()]).toEqual([false, 'none']);
  expect(lines).toEqual([
    'Biometric availability check failed: LocalAuthError: no service',
    'Biometric kind check failed: LocalAuthError: no service',
  ]);
  // A `TypeError` points to a bug, so it is rethrown and not turned into `false`.
  failWith(new TypeError('not a function'));
  await expect(auth.isAvailable()).rejects.toThrow(TypeError);
});
