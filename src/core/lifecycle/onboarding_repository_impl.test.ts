/*
 * Runs the repository against a simulated device, with real registry and session logic around fake
 * wallets, and checks results, stored files, secrets and the order of side effects. `app` is built
 * anew before each test, so nothing carries over. Time is fake: work that waits on a timer ends
 * only when a test moves the clock, which lets a test stop halfway through a deletion or a lease
 * and look at the state. Refusals need no timers and are awaited directly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { EngineBusyException, WalletException } from '../error/exceptions';
import { WalletFailure } from '../error/failures';
import { fail, ok } from '../error/result';
import { SecureStorage } from '../storage/secure_storage';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { CreateWalletParams } from './add/create_wallet_params';
import {
  DetachedRestoreAddressMismatch,
  DetachedRestoreDone,
  DetachedRestoreFailed,
} from './add/detached_wallet_restorer';
import { endBrokenDeletions, noteDeletion } from './remove/broken_deletions';
import { newWalletLife } from './testing/new_wallet_life';

const { zano, monero } = CoinType;
/**
 * Both texts are compared word for word: this one is expected while the session is changing, the
 * next one while the engines are lent.
 */
const changing = 'A wallet is still opening. Your funds are safe. Please try again in a moment.';
const lent = 'Cloud backup is checking your wallets. Your funds are safe. Please try again in a moment.';

let app: ReturnType<typeof newWalletLife>;

beforeEach(() => {
  // The fake clock comes before the app, so that a timer started while the app is built is already
  // under the test's control.
  vi.useFakeTimers();
  app = newWalletLife();
});
afterEach(() => vi.useRealTimers());

/**
 * Stores a wallet with the id `<coin>_1` and begins its session directly, without going through
 * the repository. The fake's list of calls therefore starts empty, and the session counts as
 * unlocked with the PIN.
 */
async function openStored(coin: CoinType): Promise<FakeLifecycleWallet> {
  const wallet = FakeLifecycleWallet.opened(coin);
  app.session.begin(await app.addStored(coin), wallet, { unlockedWith: 'pin' });
  return wallet;
}

/**
 * Expects work that has already started. Awaiting it alone would hang, since the delays it waits
 * for pass only when the fake timers run.
 */
async function settled<T>(work: Promise<T>): Promise<T> {
  await vi.runAllTimersAsync();
  return work;
}

/**
 * The id ends in 5, while stored wallets end in 1, so a refusal in these tests can't come from an
 * id that is already taken.
 */
const create = (coin = monero) =>
  app.repository.createWallet(
    new CreateWalletParams({
      coin,
      pin: '123456',
      walletId: `${coin.name}_5`,
      displayName: '',
      createdAt: 5,
    }),
  );
/**
 * The default address is the one the fake wallet reports; a different argument provokes the
 * mismatch.
 */
const detached = (expectedAddress = 'monero-address') =>
  app.repository.restoreDetached({
    coin: monero,
    walletId: 'monero_5',
    seedPhrase: 'secret words',
    passphrase: '',
    displayName: 'Savings',
    nameSetByUser: true,
    createdAt: 5,
    expectedAddress,
    restoreHeight: 9,
    derivation: {},
    pin: '123456',
  });

test('deleting the open wallet closes it first; with the last one the PIN and the decoys go', async () => {
  const { secrets } = app.device.secretStore;
  secrets.set('pin_hash_primary', 'record');
  await app.addStored(zano);
  const open = await openStored(monero);
  await app.activeWallet.write('monero_1');
  open.delayEach('closeForSwitch', 1_000);
  const deleting = app.repository.deleteWallet('monero_1');
  // Closing takes 1,000 ms, so at 999 ms the deletion is announced but the engine still holds the
  // files, which must not be gone yet.
  await vi.advanceTimersByTimeAsync(999);
  expect(app.session.isDeleting('monero_1')).toBe(true);
  expect(await app.device.files.exists('/support/wallet_monero_1.keys')).toBe(true);
  expect(await settled(deleting)).toEqual(ok());
  expect(app.session.deletingWalletId).toBeNull();
  expect(app.activeWallet.activeWalletId).toBeNull();
  expect(await app.device.files.exists('/support/wallet_monero_1.keys')).toBe(false);
  // Only the two secrets of monero_1 have gone. The PIN record stays because zano_1 still needs
  // it.
  expect([...secrets.keys()].sort()).toEqual([
    'pin_hash_primary',
    'wallet_file_zano_1',
    'wallet_password_zano_1',
  ]);
  expect(app.happened).toEqual(['purged monero_1']);

  // No wallet is open now, yet this is allowed: closing the first one left the session unlocked
  // with the PIN.
  expect(await settled(app.repository.deleteWallet('zano_1'))).toEqual(ok());
  expect(app.registry.all).toEqual([]);
  expect(secrets.has('pin_hash_primary')).toBe(false);
  expect(app.session.unlockedWith).toBe('nothing');
  // The order counts too: the web data goes before the last wallet is purged, and the decoys go at
  // the very end.
  expect(app.happened).toEqual([
    'purged monero_1',
    'cleared the web data',
    'purged zano_1',
    'deleted the decoys',
  ]);
});

test('a wallet without files is deleted, even if the device keeps its password; one that still opens is not', async () => {
  const { files, secretStore } = app.device;
  // Each deletion of a secret fails from here on, but with the files gone the wallet can't open
  // any more, so the result is still a success.
  secretStore.fail = (operation) => (operation === 'delete' ? new Error('read only') : null);
  await app.addStored(zano);
  await openStored(monero);
  expect(await settled(app.repository.deleteWallet('monero_1'))).toEqual(ok());
  expect(app.registry.all.map(({ id }) => id)).toEqual(['zano_1']);

  secretStore.fail = () => null;
  // Now the files stay. The record and the password must then stay as well, or a wallet that is
  // still on the disk could not be opened.
  files.delete = () => Promise.reject(new Error('read only'));
  expect(await settled(app.repository.deleteWallet('zano_1'))).toEqual(
    fail(new WalletFailure("Couldn't delete that wallet. Please try again.")),
  );
  // The file deletion still rejects with "read only", but the full disk reported by the
  // preferences decides the message.
  app.device.preferences.fail = () => new Error('ENOSPC: no space left on device');
  expect(await settled(app.repository.deleteWallet('zano_1'))).toEqual(
    fail(new WalletFailure('The disk is full. Free some space, then try again.')),
  );
  expect(app.registry.all.map(({ id }) => id)).toEqual(['zano_1']);
  expect(secretStore.secrets.has('wallet_password_zano_1')).toBe(true);
});

test('a deletion that breaks off after the files have gone ends at the next start; one that took nothing is forgotten', async () => {
  const { device, registry, storage } = app;
  const stores = { files: device.files, preferences: device.preferences, registry, storage };
  await app.addStored(zano);
  await openStored(monero);
  // A promise that never settles stands for an app that ends between removing the files and
  // removing the credentials. The deletion below never settles either, which is why it isn't
  // awaited.
  storage.deleteWalletCredentials = () => new Promise(() => {});
  void app.repository.deleteWallet('monero_1');
  await vi.runAllTimersAsync();
  expect(await device.files.exists('/support/wallet_monero_1.keys')).toBe(false);
  // A deletion that was noted but took nothing: the files of zano_1 are all there.
  await noteDeletion(device.preferences, 'zano_1');

  // A new `SecureStorage` over the same device replaces the one whose credential deletion hangs,
  // as after a restart.
  expect(await endBrokenDeletions({ ...stores, storage: new SecureStorage(device) })).toEqual(['monero_1']);
  expect(registry.all.map(({ id }) => id)).toEqual(['zano_1']);
  expect([...device.secretStore.secrets.keys()].sort()).toEqual([
    'wallet_file_zano_1',
    'wallet_password_zano_1',
  ]);

  // Shows that the note for zano_1 was dropped. Had it survived, the missing file would now look
  // like a broken deletion, and the password would go too.
  await device.files.delete('/support/wallet_zano_1');
  await endBrokenDeletions({ ...stores, storage: new SecureStorage(device) });
  expect(device.secretStore.secrets.has('wallet_password_zano_1')).toBe(true);
});

test('the last wallet of a decoy profile takes neither PIN nor decoys with it', async () => {
  app.build.profileId = '0123456789ab';
  app.device.secretStore.secrets.set('pin_hash_primary', 'record');
  await openStored(monero);
  expect(await settled(app.repository.deleteWallet('monero_1'))).toEqual(ok());
  expect(app.device.secretStore.secrets.has('pin_hash_primary')).toBe(true);
  // The web data is cleared as for any last wallet; only the step that deletes the decoys is
  // absent.
  expect(app.happened).toEqual(['cleared the web data', 'purged monero_1']);
});

test('without a PIN unlock only the open wallet can be deleted', async () => {
  await openStored(monero);
  await app.addStored(zano);
  // The unlock no longer counts as one with the PIN, so the only id accepted is that of the wallet
  // in the session.
  app.session.recordPinCleared();
  expect(await app.repository.deleteWallet('zano_1')).toEqual(
    fail(new WalletFailure("Couldn't delete that wallet. Please try again.")),
  );
  expect(await settled(app.repository.deleteWallet('monero_1'))).toEqual(ok());
});

// Each change is wrapped in a function because the table is read before `beforeEach` has built
// `app`.
test.each<[string, () => Promise<unknown>]>([
  ['a switch', () => app.repository.switchToWallet('zano_1')],
  ['a creation', () => create(zano)],
  ['a deletion', () => app.repository.deleteWallet('monero_1')],
])('%s keeps everyone else away from the engines', async (_, change) => {
  // The slow close keeps the change under way while the other calls are tried.
  (await openStored(monero)).delayEach('closeForSwitch', 1_000);
  await app.addStored(zano);
  const running = change();
  const refused = fail(new WalletFailure(changing));
  expect(await create()).toEqual(refused);
  expect(await app.repository.deleteWallet('zano_1')).toEqual(refused);
  expect(app.repository.canReleaseEngine).toBe(false);
  const body = vi.fn();
  // A lease has no `Result` to return, so its refusal is a rejection, and the body must not have
  // started.
  await expect(app.repository.withEngineReleased(body)).rejects.toEqual(new EngineBusyException(changing));
  expect(body).not.toHaveBeenCalled();
  // Only `ok` is compared, since a creation also carries a value and the other two changes don't.
  expect(await settled(running)).toMatchObject({ ok: true });
  expect(app.repository.canReleaseEngine).toBe(true);
});

test('the engines are lent with no wallet open, and the wallet comes back, also after an error', async () => {
  const open = await openStored(zano);
  // Settled by hand, so the lease lasts exactly as long as the checks need it.
  const work = Promise.withResolvers<string>();
  const lease = app.repository.withEngineReleased(() => {
    // The wallet has left the session and was ended with `close`, not with the shortened
    // `closeForSwitch`.
    expect([app.session.wallet, open.calls]).toEqual([null, [['close']]]);
    return work.promise;
  });
  // Advancing by 0 ms lets pending promises proceed until the body runs.
  await vi.advanceTimersByTimeAsync(0);
  // Screens go on showing it, and nobody has to enter the PIN again.
  expect(app.session.pendingSwitch.value?.walletId).toBe('zano_1');
  const refused = fail(new WalletFailure(lent));
  expect(await create()).toEqual(refused);
  expect(await app.repository.deleteWallet('zano_1')).toEqual(refused);
  expect(await app.repository.switchToWallet('zano_1')).toEqual(refused);
  await expect(app.repository.withEngineReleased(async () => {})).rejects.toThrow(lent);
  work.resolve('done');
  expect(await settled(lease)).toBe('done');
  expect([app.session.walletId, app.session.pendingSwitch.value]).toEqual(['zano_1', null]);

  const failing = app.repository.withEngineReleased(() => Promise.reject(new Error('no backup')));
  // The expectation is attached before the timers run. Otherwise the lease would reject with
  // nobody listening, and the run would report an unhandled rejection.
  await Promise.all([expect(failing).rejects.toThrow('no backup'), vi.runAllTimersAsync()]);
  expect(app.session.walletId).toBe('zano_1');
  expect(app.repository.canReleaseEngine).toBe(true);
});

test('a wallet that is active for this run only is so after a lease too', async () => {
  await app.addStored(monero);
  await app.activeWallet.write('monero_1');
  await openStored(zano);
  app.activeWallet.writeForSession('zano_1');
  await settled(app.repository.withEngineReleased(async () => {}));
  expect(app.session.walletId).toBe('zano_1');
  // Reopening finds zano_1 already active and writes nothing, so the next start still opens
  // monero_1.
  expect(app.device.preferences.getString('active_wallet_id')).toBe('monero_1');
});

test('a wallet that recovers its history keeps the engine; a locked app gets no wallet back', async () => {
  const open = await openStored(zano);
  open.isRestoreScanActive = true;
  await expect(app.repository.withEngineReleased(async () => {})).rejects.toThrow(
    'A wallet is still recovering its history.',
  );
  open.isRestoreScanActive = false;
  // The lock falls inside the lease, so the lock generation differs from the one noted before it
  // and the reopening is left to the next unlock. No new wallet is even built.
  await settled(app.repository.withEngineReleased(async () => app.session.lock()));
  expect([app.session.wallet, app.wallets]).toEqual([null, []]);
});

test('whoever may stop a recovery gets the engine, and the wallet is open again afterwards', async () => {
  const open = await openStored(zano);
  open.isRestoreScanActive = true;
  const openMeanwhile = async () => app.session.walletId;
  // The body returns the id it sees in the session; null proves that the recovering wallet was
  // closed first.
  expect(await settled(app.repository.withEngineReleased(openMeanwhile, { stopsRecovery: true }))).toBeNull();
  expect(app.session.walletId).toBe('zano_1');
});

test('wallets of a backup are restored while the engines are lent, and stay closed', async () => {
  expect(await detached()).toEqual(
    new DetachedRestoreFailed({ reason: 'A bulk restore must hold the engine lease.' }),
  );
  const outcomes = await settled(
    app.repository.withEngineReleased(async () => [await detached(), await detached()]),
  );
  expect(outcomes).toEqual([
    new DetachedRestoreDone({ walletId: 'monero_5' }),
    new DetachedRestoreFailed({ reason: 'wallet id is taken' }),
  ]);
  // A single entry means that the taken id was noticed before a second wallet was built. The
  // address is checked before anything is stored.
  expect(app.wallets.map(({ calls }) => calls.map(([name]) => name))).toEqual([
    ['restore', 'getAddress', 'store', 'close'],
  ]);
  expect(app.registry.byId('monero_5')).toMatchObject({
    nameSetByUser: true,
    receiveAddress: 'monero-address',
    restorePending: true,
    hasPassphrase: false,
  });
  // The device had no PIN before, so the one in the request became its PIN, and the session counts
  // as unlocked with it although no wallet is open.
  expect(app.device.secretStore.secrets.get('pin_hash_primary')).toBe('hash of 123456');
  expect([app.session.wallet, app.session.unlockedWith]).toEqual([null, 'pin']);
});

// Each row gives the rest of the title, the expected address, what goes wrong with the wallet, and
// the outcome. The reason names only the type of the error: its message, here with "secret" in it,
// must not get through.
test.each<[string, string, (wallet: FakeLifecycleWallet) => void, unknown]>([
  ['is another one', 'other-address', () => {}, new DetachedRestoreAddressMismatch()],
  [
    'fails',
    'monero-address',
    (wallet) => wallet.failNext('store', new WalletException('bad "secret"')),
    new DetachedRestoreFailed({ reason: 'Restore failed (WalletException).' }),
  ],
  [
    "can't be built",
    'monero-address',
    () => {
      throw new TypeError('Failed to fetch dynamically imported module');
    },
    new DetachedRestoreFailed({ reason: 'Restore failed (TypeError).' }),
  ],
])('nothing stays of a wallet of a backup that %s', async (_, expectedAddress, prepare, outcome) => {
  const { files } = app.device;
  // The files are written before `prepare` runs, so there is something to clean up even in the row
  // where building throws.
  app.build.prepare = (wallet, { path }) => {
    void files.writeText(path, 'wallet');
    void files.writeText(`${path}.scan-pending`, '1');
    prepare(wallet);
  };
  expect(await settled(app.repository.withEngineReleased(() => detached(expectedAddress)))).toEqual(outcome);
  expect(app.wallets.every(({ isClosed }) => isClosed)).toBe(true);
  expect(await files.list('/support')).toEqual([]);
  expect(app.registry.all).toEqual([]);
  // Not even the PIN may stay, as it came with the failed wallet.
  expect([...app.device.secretStore.secrets.keys()]).toEqual([]);
});
