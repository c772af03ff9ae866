import { beforeEach, expect, test, vi } from 'vitest';
import { createFakeDevice } from '#/platform/fake_device';
import { CoinType } from '../coins/coin_type';
import { NetworkException, RpcException, ServerException } from '../error/exceptions';
import { AuthFailure, type Failure, NetworkFailure, ServerFailure } from '../error/failures';
import { RestoreDiscoveryException } from '../error/restore_discovery';
import { fail, ok } from '../error/result';
import { WalletRefusedFailure } from '../lifecycle/wallet_refused_failure';
import { ProfileVault } from '../profile/profile_vault';
import { WalletRecord } from '../registry/wallet_record';
import { BiometricAuth } from '../security/biometric_auth';
import { PinHasher } from '../security/pin_hasher';
import { WalletSessionManager } from '../session/wallet_session_manager';
import { SecureStorage } from '../storage/secure_storage';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { WalletKeyMaterial } from '../wallet/wallet_key_material';
import { SessionSeedRevealSource } from './session_seed_reveal_source';
import { ViewSeedRepositoryImpl } from './view_seed_repository_impl';

/** What engines say is not written for people. */
const notOpened = new WalletRefusedFailure("Couldn't open that wallet. Please try again.");

/**
 * Made once for the whole file, and `beforeEach` doesn't clear its calls, so tests should look at
 * the last call and not at the number of calls.
 */
const verifyPin = vi.fn(async (pin: string) =>
  pin === '123456' ? ok() : fail(new AuthFailure('Incorrect PIN.')),
);
let storage: SecureStorage;
let session: WalletSessionManager;
/** Null: the open wallet is none. */
let decoy: WalletRecord | null;
let repository: ViewSeedRepositoryImpl;

beforeEach(() => {
  const device = createFakeDevice();
  storage = new SecureStorage(device);
  session = new WalletSessionManager();
  decoy = null;
  // The source gets a function that reads the variable, not its present value, so a test can set
  // `decoy` after the repository is built.
  repository = new ViewSeedRepositoryImpl({
    storage,
    biometricAuth: new BiometricAuth(device.localAuth),
    source: new SessionSeedRevealSource(session, () => decoy),
    vault: ProfileVault.standalone(new PinHasher(), storage),
    verifyPin,
  });
});

/**
 * Begins the session under the id `wallet`, the one that `revealed` asks for. Opening another in
 * the same test puts it in place of the one before. `scanStart` is the height that the fake
 * reports when asked for its restore height.
 */
function openWallet(coin: CoinType): FakeLifecycleWallet {
  const wallet = FakeLifecycleWallet.opened(coin);
  wallet.scanStart = 3_000_000;
  session.begin('wallet', wallet);
  return wallet;
}
/**
 * Gives the bare material or the bare failure, so that one matcher can check either outcome.
 */
const revealed = async () => {
  const result = await repository.fetchSeed('wallet');
  return result.ok ? result.value.material : result.failure;
};

// A null PIN still goes to `verifyPin`, as empty text, so its refusal is the same as for a wrong
// PIN.
test('without biometrics the PIN decides, and no PIN is a wrong one', async () => {
  expect(await repository.reauthenticate('123456', false)).toEqual(ok());
  expect(await repository.reauthenticate(null, false)).toEqual(fail(new AuthFailure('Incorrect PIN.')));
  expect(verifyPin).toHaveBeenLastCalledWith('');
});

// The stored setting is asked first, and while it is off the device isn't asked at all. `primary`
// is the key under which the standalone vault's profile keeps that setting; stored under another
// key it would have no effect here.
test('biometrics are offered only where the loaded profile has turned them on', async () => {
  const isAvailable = vi.spyOn(BiometricAuth.prototype, 'isAvailable').mockResolvedValue(true);
  expect(await repository.canUseBiometrics()).toBe(false);
  expect(isAvailable).not.toHaveBeenCalled();
  await storage.setBiometricEnabled('primary', true);
  expect(await repository.canUseBiometrics()).toBe(true);
  expect(isAvailable).toHaveBeenCalledWith({ biometricOnly: true });
});

test('chains that scan from a height reveal it, if they can tell', async () => {
  openWallet(CoinType.monero);
  expect(await revealed()).toMatchObject({ seed: 'fake seed phrase', restoreHeight: 3_000_000 });
  // A height that can't be read must not keep the seed from its owner: the seed still arrives,
  // with null for the height.
  openWallet(CoinType.monero).failNext('restoreHeight', new NetworkException('no route'));
  expect(await revealed()).toMatchObject({ seed: 'fake seed phrase', restoreHeight: null });
  // This chain has no height to reveal, so the engine must not even be asked for one.
  const zano = openWallet(CoinType.zano);
  expect(await revealed()).toMatchObject({ restoreHeight: null });
  expect(zano.calls).not.toContainEqual(['restoreHeight']);
  // A height that comes with the key material wins: 7 is shown, not the 3000000 of `scanStart`.
  openWallet(CoinType.zcash).keyMaterial = new WalletKeyMaterial({ restoreHeight: 7 });
  expect(await revealed()).toMatchObject({ restoreHeight: 7 });
});

test('a decoy seems to have begun with the wallet for which it stands', async () => {
  const wallet = { coin: CoinType.monero, displayName: 'Monero Wallet' };
  // Sets the decoy before revealing, since the source looks it up during the fetch. A date without
  // a time is parsed as UTC, so the expected heights don't depend on the time zone of the machine.
  const startFrom = async (date: string, id = 'wallet') => {
    decoy = new WalletRecord({ ...wallet, id, createdAt: Date.parse(date) });
    openWallet(CoinType.monero);
    return revealed();
  };
  // The record's date gives 2688888 - 2880 = 2686008, which replaces the 3000000 that the wallet
  // reports. The two dates after it leave the wallet's own height in place.
  expect(await startFrom('2022-08-13')).toMatchObject({ restoreHeight: 2_688_888 - 4 * 720 });
  expect(await startFrom('2026-08-07')).toMatchObject({ restoreHeight: 3_000_000 });
  expect(await startFrom('1970-01-01')).toMatchObject({ restoreHeight: 3_000_000 });
  // Whoever makes one there finds the height that every phone shows.
  const own = `monero_${Date.parse('2022-08-13')}`;
  // Same date as the first case, but the id contains the creation time itself, and then the
  // wallet's own height stays.
  expect(await startFrom('2022-08-13', own)).toMatchObject({ restoreHeight: 3_000_000 });
});

// In the first row the engine's text gives way to the general sentence. The other rows keep their
// message, and the 503 survives as the status code.
test.each<[Error, Failure]>([
  [new RestoreDiscoveryException('silent'), notOpened],
  [new RpcException('refused'), new ServerFailure('refused')],
  [new ServerException('down', 503), new ServerFailure('down', 503)],
  [new NetworkException('no route'), new NetworkFailure('no route')],
])('%s is answered as %o', async (error, failure) => {
  openWallet(CoinType.bitcoin).failNext('getKeyMaterial', error);
  expect(await revealed()).toEqual(failure);
});

// Nothing was opened, so the source throws before it reads any keys, and its technical message
// must not reach the user.
test('no wallet is open', async () => {
  expect(await revealed()).toEqual(notOpened);
});
