/*
 * Runs the unlock repository on the app's own storage, registry, session and profile classes, with
 * a fake device, fake wallets and a quick PIN hash. startApp builds a locked app with two
 * profiles; the tests unlock it by PIN or biometrics and then look at the session, the wallets
 * that were made and the words of a failure. The clock is faked, so long waits pass only when a
 * test advances it. Tests steer the app through the object they get back, whose prepare touches a
 * new wallet before it opens.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import {
  EngineBusyException,
  MoneroWalletFilesDamagedException,
  RpcException,
  WalletException,
} from '#/core/error/exceptions';
import { AuthFailure, NoWalletToOpenFailure } from '#/core/error/failures';
import type { Result } from '#/core/error/result';
import { DaemonNode } from '#/core/nodes/daemon_node';
import { ActiveProfile } from '#/core/profile/active_profile';
import { ProfileIndex } from '#/core/profile/profile_index';
import { ProfileIndexStore } from '#/core/profile/profile_index_store';
import { ProfilePreferences } from '#/core/profile/profile_preferences';
import { ProfileVault } from '#/core/profile/profile_vault';
import { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { BiometricAuth } from '#/core/security/biometric_auth';
import { PinHasher } from '#/core/security/pin_hasher';
import { ProfileSwitcher } from '#/core/session/profile_switcher';
import { ProfileUnlock } from '#/core/session/profile_unlock';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { SecureStorage } from '#/core/storage/secure_storage';
import { StorageLosses } from '#/core/storage/storage_losses';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { StorageMessages } from '#/l10n/storage_messages';
import { createFakeDevice } from '#/platform/fake_device';
import { SecretStoreError } from '#/platform/secret_store/secret_store';
import { UnlockOpener } from './unlock_opener';
import { UnlockRepositoryImpl } from './unlock_repository_impl';

const decoy = '0123456789ab';
const pin = '111111';
const decoyPin = '222222';

/**
 * Spares the tests the cost of a real PIN hash. The record for 111111 is just 'hash of 111111'.
 */
class QuickHasher extends PinHasher {
  override async hash(pin: string): Promise<string> {
    return `hash of ${pin}`;
  }

  override async verify(pin: string, record: string): Promise<boolean> {
    return record === `hash of ${pin}`;
  }
}

/** A locked app whose real profile has one wallet. A decoy profile without any has a PIN of its own. */
async function startApp(coin = CoinType.zano) {
  const device = createFakeDevice();
  const storage = new SecureStorage(device);
  const session = new WalletSessionManager();
  const activeProfile = new ActiveProfile();
  // The id is given as a function, since the active profile changes during a test while the
  // registry built on these preferences stays the same object.
  const preferences = new ProfilePreferences(device.preferences, () => activeProfile.id);
  const registry = new WalletRegistry(preferences);
  const activeWallet = new ActiveWalletStore(preferences, registry);
  const indexStore = new ProfileIndexStore(storage);
  const vault = new ProfileVault({ storage, hasher: new QuickHasher(), indexStore, activeProfile });
  const switcher = new ProfileSwitcher({
    activeProfile,
    session,
    exists: async () => true,
    boundServices: () => [registry, activeWallet],
    backupsIdle: async () => {},
    engineIdle: async () => {},
    // For the switcher any running change of session counts as a loan, while the repository below
    // asks the flag that a test sets.
    isEngineLent: () => session.isChanging,
    clearWebData: async () => {},
    startUpSteps: [],
  });
  const node = (address: string) => DaemonNode.custom(coin, address) as DaemonNode;
  const nodes = {
    active: node('https://first.test:443'),
    // Reads the field at the time of the call, so whoever asks after move() gets the second node.
    activeNode: () => nodes.active,
    pendingAutoPick: null as Promise<void> | null,
    pendingAutoPickMs: 0,
    move: () => {
      nodes.active = node('https://second.test:443');
    },
  };
  const wallets: FakeLifecycleWallet[] = [];
  const app = { prepare: (_wallet: FakeLifecycleWallet) => {}, isEngineLent: false };
  // A loss is for the eyes of the profile it belongs to, and only after its PIN. This keeps it
  // from showing in the other profile or on the lock screen.
  const losses = new StorageLosses((id) => id === activeProfile.id && session.unlockedWith === 'pin');
  const repository = new UnlockRepositoryImpl({
    losses,
    storage,
    session,
    isEngineLent: () => app.isEngineLent,
    registry,
    activeWallet,
    biometricAuth: new BiometricAuth(device.localAuth),
    profileUnlock: new ProfileUnlock({ vault, indexStore, activeProfile, storage, switcher }),
    opener: new UnlockOpener({
      files: device.files,
      nodes,
      session,
      storage,
      walletFactory: async (location) => {
        const wallet = new FakeLifecycleWallet(location.coin);
        // Listed before it opens, so that a wallet whose opening fails can be looked at too.
        wallets.push(wallet);
        // Looked up only now, which lets a test replace prepare after startApp has returned.
        app.prepare(wallet);
        return wallet;
      },
    }),
  });

  // Writes all that an unlock looks for: the file, the password, the coin and the entry in the
  // registry. The entry goes to the profile that is active at the time, so a test has to enter the
  // decoy before it can give it a wallet.
  async function addWallet(id: string, displayName = id, ownCoin = coin): Promise<void> {
    await device.files.writeText(`${device.files.folders.applicationSupport}/wallet_${id}`, 'wallet');
    await storage.saveWalletPassword(id, 'password');
    await storage.saveWalletCoin(id, ownCoin);
    await registry.add({ id, coin: ownCoin, displayName, createdAt: 1 });
  }

  await indexStore.write(ProfileIndex.initial.withChild(decoy, 'real', 1));
  await vault.writeSlot(0, pin);
  await vault.writeSlot(1, decoyPin);
  // No PIN has been entered yet, so this lands in the first profile and the decoy stays empty.
  await addWallet('first');
  // Object.assign extends `app` itself, which the repository and the wallet factory hold on to.
  // With a copy, setting prepare or isEngineLent in a test would have no effect.
  return Object.assign(app, {
    activeProfile,
    activeWallet,
    addWallet,
    device,
    losses,
    nodes,
    registry,
    repository,
    session,
    storage,
    wallets,
  });
}

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const messageOf = (result: Result<unknown>) => (result.ok ? 'unlocked' : result.failure.message);

test('the right PIN opens the active wallet and lets it sync', async () => {
  const { repository, session, wallets } = await startApp();
  const result = await repository.unlockWithPin(pin);
  expect(result.ok && result.value).toBe(wallets[0]);
  expect(wallets[0]?.calls).toEqual([['open'], ['startSync']]);
  expect([session.wallet, session.walletId, session.unlockedWith]).toEqual([wallets[0], 'first', 'pin']);
});

test('wrong PINs bring a wait in the end, during which none is checked', async () => {
  const { repository, wallets } = await startApp();
  const results = [];
  for (let count = 0; count < 5; count += 1) {
    results.push(await repository.unlockWithPin('999999'));
  }
  const wrong = (wait: number) => ({ ok: false, failure: new AuthFailure('Incorrect PIN.', wait) });
  // Four wrong PINs cost nothing; the fifth brings a wait of 1000 ms.
  expect(results).toEqual([wrong(0), wrong(0), wrong(0), wrong(0), wrong(1_000)]);
  // The clock stands still, so the wait is still on, and even the right PIN is turned away.
  expect(await repository.unlockWithPin(pin)).toEqual({
    ok: false,
    failure: new AuthFailure('PIN checks are paused for 1000 ms.', 1_000),
  });
  expect(wallets).toEqual([]);
});

test('each PIN opens its own profile, and biometrics the one that was opened last', async () => {
  const { activeProfile, addWallet, device, repository, session, storage } = await startApp();
  device.localAuth.isEnrolled = true;
  await storage.setBiometricEnabled('primary', true);
  expect((await repository.unlockWithPin(pin)).ok).toBe(true);

  // The PIN is right but its profile has no wallet. The unlock fails, and still the profile is
  // switched and the wallet of the other one has left the session.
  const empty = await repository.unlockWithPin(decoyPin);
  expect(empty).toEqual({ ok: false, failure: new NoWalletToOpenFailure() });
  expect([activeProfile.id, session.wallet, session.unlockedWith]).toEqual([decoy, null, 'pin']);

  // Biometrics were switched on for the first profile only, and the decoy is the active one now.
  expect(await repository.canUseBiometrics()).toBe(false);
  expect(messageOf(await repository.unlockWithBiometrics())).toBe('Biometric unlock is off.');
  // The refusal came before the phone was asked for a finger or a face.
  expect(device.localAuth.requests).toEqual([]);

  // Still in the decoy profile, which gets its first wallet here.
  await addWallet('decoy');
  await storage.setBiometricEnabled(decoy, true);
  expect(await repository.canUseBiometrics()).toBe(true);
  expect(messageOf(await repository.unlockWithBiometrics())).toBe('unlocked');
  expect(session.walletId).toBe('decoy');

  session.lock();
  device.localAuth.answer = false;
  expect(messageOf(await repository.unlockWithBiometrics())).toBe(
    'Biometric authentication failed or was cancelled.',
  );
  expect(session.wallet).toBeNull();
});

test('the wallet that the lock screen names opens, whichever profile the PIN leads to', async () => {
  const { activeWallet, addWallet, repository, session } = await startApp();
  const unlock = async (pin: string) => {
    session.lock();
    await repository.unlockWithPin(pin);
    return session.walletId;
  };
  await addWallet('second');
  await unlock(decoyPin);
  // The display names repeat those of the first profile. It is by the name that a PIN finds the
  // wallet in its own profile which matches the one on the lock screen.
  await addWallet('decoy 1', 'first');
  await addWallet('decoy 2', 'second');

  expect(await unlock(pin)).toBe('first');
  await activeWallet.write('second');
  // The lock screen names 'second', and in the decoy profile that is the name of 'decoy 2'.
  expect(await unlock(decoyPin)).toBe('decoy 2');
  await activeWallet.write('decoy 1');
  // The first profile had chosen 'second' last, but the lock screen now names 'first', and that
  // wins.
  expect(await unlock(pin)).toBe('first');
  await addWallet('of no decoy');
  await activeWallet.write('of no decoy');
  // No decoy wallet bears this name, so the decoy falls back to 'decoy 1', the one it had chosen
  // last.
  expect(await unlock(decoyPin)).toBe('decoy 1');

  // Nobody sees another coin open than the lock screen showed.
  await addWallet('decoy 3', 'other', CoinType.bitcoin);
  await activeWallet.write('decoy 3');
  // Nothing in the first profile is called 'other', so its own last choice opens.
  expect(await unlock(pin)).toBe('of no decoy');
  // 'decoy 3' was the last choice here, but it is a Bitcoin wallet and the lock screen showed a
  // Zano one. So 'decoy 1' opens instead.
  expect(await unlock(decoyPin)).toBe('decoy 1');
});

test('from the lock screen each PIN enters its own profile, and no wallet opens', async () => {
  const { activeProfile, repository, wallets } = await startApp();
  expect(messageOf(await repository.enterProfile('999999'))).toBe('Incorrect PIN.');
  for (const [entered, profile] of [
    [decoyPin, decoy],
    [pin, 'real'],
  ] as const) {
    expect([await repository.enterProfile(entered), activeProfile.id]).toEqual([{ ok: true }, profile]);
  }
  expect(wallets).toEqual([]);
});

test('a confirmation that comes when another PIN has opened its profile opens nothing there', async () => {
  const { activeProfile, device, repository, session, storage, wallets } = await startApp();
  await storage.setBiometricEnabled('primary', true);
  const confirmation = Promise.withResolvers<boolean>();
  // The phone's question stays open until the test answers it, which leaves time to enter a PIN
  // meanwhile.
  vi.spyOn(device.localAuth, 'authenticate').mockReturnValue(confirmation.promise);
  const late = repository.unlockWithBiometrics();
  // Lets the biometric unlock get as far as that question before the PIN comes.
  await vi.advanceTimersByTimeAsync(0);
  expect(await repository.unlockWithPin(decoyPin)).toMatchObject({ failure: new NoWalletToOpenFailure() });
  confirmation.resolve(true);
  // The confirmation was asked for in the first profile, but the decoy is active by now. Opening a
  // wallet would bring one profile's wallet into the other.
  expect((await late).ok).toBe(false);
  expect([activeProfile.id, session.wallet, wallets]).toEqual([decoy, null, []]);
});

test('what is missing or unreadable is told apart', async () => {
  const { device, losses, repository, session, storage } = await startApp();
  const unlock = async () => messageOf(await repository.unlockWithPin(pin));
  session.beginDeleting('first');
  expect(await unlock()).toBe('This wallet is being deleted.');
  session.endDeleting();
  // Only the read of this wallet's password fails. The PIN can still be checked, so the message
  // has to speak of the storage and not of the PIN.
  device.secretStore.fail = (operation, key) =>
    operation === 'read' && key === 'wallet_password_first' ? new SecretStoreError('locked', 'locked') : null;
  expect(await unlock()).toBe("This phone's secure storage could not be read. Please try again.");
  device.secretStore.fail = () => null;
  // The file goes while the password stays, which is how lost files are recognised.
  await device.files.delete(`${device.files.folders.applicationSupport}/wallet_first`);
  expect(await repository.unlockWithPin(pin)).toEqual({ ok: false, failure: new NoWalletToOpenFailure() });
  // The PIN was right even though no wallet opened. Without this the loss below would not be
  // shown, as it asks for a session unlocked by PIN.
  expect(session.unlockedWith).toBe('pin');
  expect(losses.first).toBe(StorageMessages.filesLost);
  await storage.delete('wallet_password_first');
  // Who locks the app before reading it leaves it to nobody else.
  for (const notTheirs of [() => {}, () => repository.unlockWithPin(decoyPin)]) {
    session.lock();
    await notTheirs();
    expect(losses.first).toBeNull();
  }
  expect(await repository.unlockWithPin(pin)).toEqual({ ok: false, failure: new NoWalletToOpenFailure() });
  // File and password are both gone by now, and two losses wait. Reading the first makes way for
  // the second.
  losses.markRead(StorageMessages.filesLost);
  expect(losses.first).toBe(StorageMessages.passwordsLost);
});

test('who has deleted all wallets is not told that passwords are missing', async () => {
  const { losses, registry, repository, storage } = await startApp();
  // The entry in the registry goes along with the password, so no listed wallet is left that lacks
  // one.
  await registry.remove('first');
  await storage.delete('wallet_password_first');
  expect(await repository.unlockWithPin(pin)).toEqual({ ok: false, failure: new NoWalletToOpenFailure() });
  expect(losses.first).toBeNull();
});

test('a busy engine is waited for, eight tries long; what failed is closed for the next unlock', async () => {
  const app = await startApp();
  // Eight tries fit into the 14 seconds below, which stay under the opener's busy limit of 15,000
  // ms.
  app.prepare = (wallet) => wallet.failNext('open', new EngineBusyException('busy'), 8);
  const unlocking = app.repository.unlockWithPin(pin);
  await vi.advanceTimersByTimeAsync(14_000);
  expect(messageOf(await unlocking)).toBe(
    'The previous wallet is still finishing its scan. Please try again in a moment.',
  );
  // All the tries were made on one wallet, and it was closed after the last of them.
  expect(app.wallets[0]?.calls).toEqual([...Array(8).fill(['open']), ['close']]);

  // One failure fewer: the eighth try succeeds, and so does the unlock.
  app.prepare = (wallet) => wallet.failNext('open', new EngineBusyException('busy'), 7);
  const next = app.repository.unlockWithPin(pin);
  await vi.advanceTimersByTimeAsync(14_000);
  expect(messageOf(await next)).toBe('unlocked');
});

// Pairs an error with the start of the sentence it should lead to. The second and third rows
// differ only in the cause: with EACCES behind it the file may be whole, so the user is asked to
// try again and isn't told of damage.
test.each([
  [new MoneroWalletFilesDamagedException('no keys'), /^This wallet's files .* are damaged/],
  [new WalletException('Bitcoin wallet file is not a valid keystore'), /^This wallet's files .* are damaged/],
  [
    new WalletException('Bitcoin wallet file is not a valid keystore', { cause: new Error('EACCES') }),
    /^Couldn't open your wallet. Please try again.$/,
  ],
  [new RpcException('Zano invoke "open" failed: WRONG_PASSWORD'), /^This wallet's file doesn't open/],
  [
    new WalletException('Zano open failed: The data folder is out of reach: gone'),
    /^The wallet's folder is out/,
  ],
  [new WalletException('Monero open failed: ENOSPC: no space left on device'), /^The disk is full/],
  [new TypeError('x is null'), /^Couldn't open your wallet. Please try again.$/],
])('%s ends an unlock in words for people', async (error, sentence) => {
  const app = await startApp(CoinType.monero);
  app.prepare = (wallet) => wallet.failNext('open', error);
  expect(messageOf(await app.repository.unlockWithPin(pin))).toMatch(sentence);
  // One wallet was made, and it was closed again although it never opened.
  expect(app.wallets.map(({ isClosed }) => isClosed)).toEqual([true]);
});

test('a wallet that opens after the app locked stays closed', async () => {
  const app = await startApp();
  let opening = Promise.withResolvers<void>();
  app.prepare = (wallet) => {
    // The wallet's own promise takes the place of the first one as soon as the wallet is made.
    opening = wallet.holdNext('open');
  };
  const unlocking = app.repository.unlockWithPin(pin);
  // Lets the unlock reach the held open. Before that, resolving `opening` would not release the
  // wallet.
  await vi.advanceTimersByTimeAsync(0);
  app.session.lock();
  opening.resolve();
  expect(messageOf(await unlocking)).toBe('The app locked before the wallet opened. Unlock it to continue.');
  // The wallet did open, but too late: it is closed, and the session keeps neither the wallet nor
  // the proof of the PIN.
  expect([app.session.wallet, app.session.unlockedWith, app.wallets[0]?.isClosed]).toEqual([
    null,
    'nothing',
    true,
  ]);
});

test.each([
  [CoinType.zano, false, true],
  [CoinType.zano, true, false],
  [CoinType.monero, true, true],
])('a node chosen while a %s wallet opens (scanning: %s) is used: %s', async (coin, isScanning, isUsed) => {
  const app = await startApp(coin);
  // Runs when the wallet is made, so the node changes in the middle of the opening.
  app.prepare = (wallet) => {
    wallet.isRestoreScanActive = isScanning;
    app.nodes.move();
  };
  expect(messageOf(await app.repository.unlockWithPin(pin))).toBe('unlocked');
  // Undefined means that the wallet was not pointed to the new node. A Zano wallet in the middle
  // of a scan is left alone, while a Monero wallet is moved even then.
  expect(app.wallets[0]?.node?.address).toBe(isUsed ? 'https://second.test:443' : undefined);
});

test('an unlock waits for the change of wallet that is under way, but not for ever', async () => {
  const { repository, session, wallets } = await startApp();
  const change = Promise.withResolvers<void>();
  // Occupies the session until the test resolves the change.
  void session.changeSession(() => change.promise);
  const first = repository.unlockWithPin(pin);
  await vi.advanceTimersByTimeAsync(1_000);
  expect(wallets).toEqual([]);
  change.resolve();
  expect(messageOf(await first)).toBe('unlocked');

  // This change never ends. Within 30 seconds of the faked clock the second unlock has gone ahead
  // without it.
  void session.changeSession(() => Promise.withResolvers<void>().promise);
  const second = repository.unlockWithPin(pin);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(messageOf(await second)).toBe('unlocked');
});

test('while a backup uses the engines every PIN waits for them, however long that takes', async () => {
  for (const [entered, outcome] of [
    [pin, 'unlocked'],
    [decoyPin, 'No wallet selected.'],
  ] as const) {
    // A fresh app for each PIN, so that the first round leaves nothing behind for the second.
    const app = await startApp();
    const loan = Promise.withResolvers<void>();
    // With the engines lent the wait has no such end as in the test above: 200 seconds pass here,
    // where 30 were enough there.
    app.isEngineLent = true;
    void app.session.changeSession(() => loan.promise);
    let message: unknown;
    void app.repository.unlockWithPin(entered).then((result) => {
      message = messageOf(result);
    });
    await vi.advanceTimersByTimeAsync(200_000);
    // Neither PIN has had an answer yet. The decoy has no wallet to open, but a quicker answer
    // would tell the two PINs apart.
    expect(message).toBeUndefined();
    loan.resolve();
    await vi.advanceTimersByTimeAsync(0);
    expect(message).toBe(outcome);
  }
});
