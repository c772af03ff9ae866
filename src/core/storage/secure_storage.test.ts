/*
 * Runs `SecureStorage` on a fake device and compares the raw entries of its secret store. The
 * tests pin down which failures are translated, the exact keys under which credentials lie, and
 * the order in which a PIN check, a new PIN and a deletion take effect. The key names are written
 * out here, so that a renamed key, which would cut users off from stored wallets, fails a test.
 */
import { beforeEach, expect, test } from 'vitest';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import { CoinType } from '../coins/coin_type';
import { SecureStorageUnavailableException } from '../error/exceptions';
import { SecureStorage } from './secure_storage';

let device: FakeDevice;
let storage: SecureStorage;
let secrets: Map<string, string>;

beforeEach(() => {
  device = createFakeDevice();
  storage = new SecureStorage(device);
  secrets = device.secretStore.secrets;
});

// The first error has no message of its own, so its code is shown in the brackets; the second
// shows its message.
test.each([
  [new SecretStoreError('KeyringUnavailable'), 'Secure storage could not be read (KeyringUnavailable)'],
  [
    new SecretStoreError('Damaged', 'the stored value is damaged'),
    'Secure storage could not be read (the stored value is damaged)',
  ],
])('an unreadable store is never an absent value (%s)', async (error, message) => {
  device.secretStore.fail = () => error;
  const unavailable = new SecureStorageUnavailableException(message);
  await expect(storage.readWalletPassword('zano_1')).rejects.toEqual(unavailable);
  await expect(storage.hasPin('primary')).rejects.toEqual(unavailable);
  // Writes pass the store's own error on untranslated, hence the same object here and not the
  // exception that reads throw.
  await expect(storage.saveWalletPassword('zano_1', 'secret')).rejects.toBe(error);
  // An unreadable biometric setting counts as off instead of failing.
  expect(await storage.isBiometricEnabled('primary')).toBe(false);
});

test('a lost connection to the store is passed on as it is', async () => {
  const error = new Error('gone');
  // Not a `SecretStoreError`, so it is neither translated nor taken for "off".
  device.secretStore.fail = () => error;
  await expect(storage.isBiometricEnabled('primary')).rejects.toBe(error);
});

test("a wallet's credentials lie under the keys of earlier versions, and all of them go", async () => {
  const id = 'bitcoinCash_1';
  await storage.saveWalletFilePath(id, '/wallets/1');
  await storage.saveWalletPassword(id, 'secret');
  await storage.saveWalletCoin(id, CoinType.bitcoinCash);
  await storage.setBiometricEnabled(id, true);
  expect(Object.fromEntries(secrets)).toEqual({
    wallet_file_bitcoinCash_1: '/wallets/1',
    wallet_password_bitcoinCash_1: 'secret',
    wallet_coin_bitcoinCash_1: 'bitcoinCash',
    wallet_biometric_bitcoinCash_1: 'true',
  });
  expect(await storage.readWalletCoin(id)).toBe(CoinType.bitcoinCash);
  expect(await storage.isBiometricEnabled(id)).toBe(true);

  // Neither entry belongs to the wallet that is deleted: one is the PIN limiter's state, the other
  // has another wallet's id.
  secrets.set('pin_attempt_state_v1', '{"version":1,"failures":3}').set('wallet_file_zano_1', '/wallets/2');
  await storage.deleteWalletCredentials(id);
  expect([...secrets.keys()]).toEqual(['pin_attempt_state_v1', 'wallet_file_zano_1']);
});

test('the app PIN is neither replaced nor deleted in the middle of a check', async () => {
  await storage.savePinHash('primary', 'old');
  // Holds the check open until the test resolves it, so the two calls after it have to wait.
  const answer = Promise.withResolvers<null>();
  const check = storage.pinAttempts.verify(() => answer.promise);
  const replaced = storage.savePinHash('primary', 'new');
  const deleted = storage.deleteWalletCredentials('primary');
  // The attempt is stored as a failure before its outcome is known, and the old PIN is still in
  // place.
  await expect.poll(() => secrets.get('pin_attempt_state_v1')).toBe('{"version":1,"failures":1}');
  expect(secrets.get('pin_hash_primary')).toBe('old');
  answer.resolve(null);
  await check;
  await replaced;
  // Read before the deletion is awaited, since that removes the new PIN too. The changes take
  // effect in the order of their calls.
  expect(secrets.get('pin_hash_primary')).toBe('new');
  await deleted;
  // The limiter's state has gone as well, not just the PIN.
  expect([...secrets]).toEqual([]);
});
