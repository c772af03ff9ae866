/*
 * Tests the settings bloc against a fake engine that plays both the service and the scheduler,
 * with mocks for the account, the proof of identity and the restore. A test opens the bloc, sends
 * it events and compares its state and the engine's list of calls. To look at work in progress, a
 * test holds the engine back with a promise in engine.before and resolves it later. The variables
 * below are shared by all tests and set anew before each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  WalletAlreadyHere,
  WalletRecreated,
  WalletRecreationBlocked,
  WalletRecreationFailed,
} from '#/core/backup/restore/wallet_recreation';
import { RestoreToDeviceOutcome } from '#/core/backup/sync/account_outcomes';
import { BackupReadOnlyException } from '#/core/backup/sync/sync_exceptions';
import {
  SyncDeferred,
  SyncFailed,
  type SyncOutcome,
  SyncPaused,
  SyncPublished,
  SyncUpToDate,
} from '#/core/backup/sync/sync_outcome';
import { CloudAccountStatus } from '#/core/backup/transport/cloud_account_status';
import { CloudStoreException } from '#/core/backup/transport/cloud_store_exception';
import { CoinType } from '#/core/coins/coin_type';
import { EngineBusyException } from '#/core/error/exceptions';
import { AuthFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import type { ViewSeedParams } from '#/core/seed_access/view_seed_params';
import { FakeBackupEngine } from '../testing/fake_backup_engine';
import { sampleBackedUp } from '../testing/sample_backup';
import { CloudBackupSettingsBloc } from './cloud_backup_settings_bloc';
import {
  CloudBackupAddBackRequested,
  CloudBackupBackUpNowRequested,
  CloudBackupCheckRequested,
  CloudBackupEraseRequested,
  CloudBackupLoadRequested,
  CloudBackupReauthCancelled,
  CloudBackupReauthWithPin,
  CloudBackupRemoveWalletRequested,
  CloudBackupRestoreWalletRequested,
  type CloudBackupSettingsEvent,
  CloudBackupToggled,
} from './cloud_backup_settings_event';
import type { CloudBackupSettingsState } from './cloud_backup_settings_state';

const account = new CloudAccountStatus({
  provider: 'googleDrive',
  status: 'available',
  accountId: 'anna',
  accountLabel: 'anna@example.org',
});
/**
 * Used with and without a connection below, as the bloc words the same exception differently in
 * the two cases.
 */
const offline = new CloudStoreException('offline', 'no route');
const wallets = sampleBackedUp(2, CoinType.zano);

let engine: FakeBackupEngine;
let bloc: CloudBackupSettingsBloc;
/**
 * This and hasBiometrics are read when the bloc asks, so a test can change them even after the
 * bloc was built.
 */
let isConnected: boolean;
let hasBiometrics: boolean;
const accountStatus = vi.fn<() => Promise<CloudAccountStatus>>();
const reauthenticate = vi.fn<(params: ViewSeedParams) => Promise<Result<void>>>();
const restoreToThisDevice = vi.fn<(fingerprint: string) => Promise<RestoreToDeviceOutcome>>();

beforeEach(() => {
  engine = new FakeBackupEngine();
  engine.wallets = wallets;
  isConnected = true;
  hasBiometrics = false;
  // The mocks outlive a test, so the reset also drops answers that an earlier test queued but
  // never used.
  accountStatus.mockReset().mockResolvedValue(account);
  reauthenticate.mockReset().mockResolvedValue(ok());
  restoreToThisDevice.mockReset();
});
afterEach(() => bloc.close());

/**
 * setImmediate fires after the pending microtasks, so chains of promises that are already resolved
 * have run to their end. Work that waits for a held promise or a timer is still open then.
 */
const settle = () => new Promise((resolve) => setImmediate(resolve));

/**
 * Builds the bloc and waits for its first load. Whatever a test needs during that load, such as
 * biometrics or a running sync, must be set before this call.
 */
async function open({ isOn = true } = {}): Promise<void> {
  engine.isOn = isOn;
  bloc = new CloudBackupSettingsBloc({
    service: engine,
    scheduler: engine,
    store: { provider: 'googleDrive', accountStatus },
    checkOptions: { call: async () => ok(hasBiometrics) },
    reauthenticate: { call: reauthenticate },
    restoreToThisDevice,
    interruptedRestore: async () => null,
    network: { isConnected: async () => isConnected },
  });
  await send(new CloudBackupLoadRequested());
  // Forgets what the load itself called, so that tests see only the calls that follow. The array
  // is emptied in place and stays the same one.
  engine.calls.length = 0;
}

async function send(event: CloudBackupSettingsEvent): Promise<void> {
  bloc.add(event);
  await settle();
}

/**
 * A failure of the given kind that will be retried; only the kind differs between the cases below.
 */
function failed(kind: string): SyncFailed {
  return new SyncFailed({ kind, message: '', willRetry: true, nextRetryAtMs: null, pauseReason: null });
}

test('switched on, the backup shows what it holds; switched off, it shows nothing', async () => {
  await open({ isOn: false });
  expect(bloc.state).toMatchObject({ status: 'ready', accountLabel: 'anna@example.org', remoteWallets: [] });

  const capture = Promise.withResolvers<void>();
  // Holds the engine inside "enable" until capture resolves, which makes the working state
  // visible.
  engine.before = () => capture.promise;
  await send(new CloudBackupToggled({ enabled: true }));
  expect(bloc.state).toMatchObject({ status: 'working', work: 'enabling', workMirrored: false });
  // Sent while the backup is still being switched on, and ignored: no "disable" shows up in the
  // calls below.
  await send(new CloudBackupToggled({ enabled: false }));
  capture.resolve();
  await settle();
  expect(bloc.state).toMatchObject({
    status: 'ready',
    work: null,
    notice: 'enabled',
    remoteWallets: wallets,
  });
  // The "verify" is the bloc reading the wallets once the backup is on.
  expect(engine.calls).toEqual(['enable', 'verify']);

  // The same event counts now that no work is running, and the list is emptied and marked as not
  // loaded.
  await send(new CloudBackupToggled({ enabled: false }));
  expect(bloc.state).toMatchObject({
    status: 'ready',
    notice: 'disabled',
    remoteWallets: [],
    remoteWalletsLoaded: false,
  });
});

const fingerprint = 'zano_0';
/**
 * Each key completes the title of the test below, and each event makes the engine do one thing.
 */
const requests: Record<string, CloudBackupSettingsEvent> = {
  'switching off': new CloudBackupToggled({ enabled: false }),
  'backing up': new CloudBackupBackUpNowRequested(),
  'adding back': new CloudBackupAddBackRequested({ walletId: 'zano_0' }),
  removing: new CloudBackupRemoveWalletRequested({ fingerprint }),
  erasing: new CloudBackupEraseRequested(),
};

test.each(Object.entries(requests))(
  'a failure while %s leaves the page ready, and says why',
  async (_, event) => {
    await open();
    engine.before = () => Promise.reject(new EngineBusyException('payment'));
    bloc.add(event);
    // Proves the user for the requests that wait for it. Where none waits, a PIN does nothing, as
    // the test about removing a wallet shows.
    await send(new CloudBackupReauthWithPin({ pin: '135790' }));
    expect(bloc.state).toMatchObject({
      status: 'ready',
      work: null,
      pending: null,
      error: 'engineBusy',
      notice: null,
    });
    // After a failure the bloc neither tries again nor reads the wallets.
    expect(engine.calls).toHaveLength(1);
  },
);

test('a status that can’t be read leaves the page ready with what it knew', async () => {
  await open();
  // Replaces only the reading of the status. The state must keep the backup it knew, which is
  // still enabled.
  engine.status = () => Promise.reject(new TypeError('disk'));
  await send(new CloudBackupBackUpNowRequested());
  expect(bloc.state).toMatchObject({ status: 'ready', error: 'generic', backup: { enabled: true } });
});

// A deferred sync is neither a success nor a failure to the user, so it sets no notice and no
// error. Kinds of failure without words of their own fall together: "throttled" reads as
// unreachable, "verification" as generic.
test.each<[SyncOutcome, Partial<CloudBackupSettingsState>]>([
  [new SyncPublished(), { notice: 'backedUp', error: null }],
  [new SyncUpToDate(), { notice: 'upToDate', error: null }],
  [new SyncDeferred({ nextRetryAtMs: 1 }), { notice: null, error: null }],
  [new SyncPaused({ reason: 'quota', detail: null }), { notice: null, error: 'quota' }],
  [failed('authRevoked'), { notice: null, error: 'authRevoked' }],
  [failed('throttled'), { notice: null, error: 'unreachable' }],
  [failed('verification'), { notice: null, error: 'generic' }],
])('"Back up now" that ends with %s', async (outcome, expected) => {
  await open();
  engine.outcome = outcome;
  await send(new CloudBackupBackUpNowRequested());
  expect(bloc.state).toMatchObject({ status: 'ready', ...expected });
});

// The first two rows differ only in the connection: the same exception means an unreachable cloud
// when the device is online, and "offline" when it isn't.
test.each([
  [offline, true, 'unreachable'],
  [offline, false, 'offline'],
  [new BackupReadOnlyException(''), true, 'needsNewerApp'],
  [new CloudStoreException('notConfigured', ''), true, 'notConfigured'],
  [new CloudStoreException('corrupt', ''), true, 'generic'],
  [new Error('ENOSPC: no space left'), true, 'diskFull'],
] as const)('a check that ends with "%s" says so beside the wallets', async (error, connected, expected) => {
  await open();
  isConnected = connected;
  // The failure belongs to the list and not to the page, so "error" stays null and the wallets
  // known before remain.
  engine.before = () => Promise.reject(error);
  await send(new CloudBackupCheckRequested());
  expect(bloc.state).toMatchObject({
    status: 'ready',
    error: null,
    notice: null,
    remoteWallets: wallets,
    remoteWalletsError: expected,
  });
  // Nothing sets engine.before again, so this counts on the fake using it for one call only. The
  // check that succeeds must clear the earlier error.
  await send(new CloudBackupCheckRequested());
  expect(bloc.state).toMatchObject({ notice: 'checked', remoteWalletsError: null });
});

// The outcome is that of the backup after the restore, and is null where no wallet came back. Both
// parts can speak at once: a wallet that was already here gives its notice, and the full quota its
// error.
test.each([
  [new WalletRecreated({ walletId: 'a' }), new SyncPublished(), { notice: 'walletRestored', error: null }],
  [
    new WalletAlreadyHere({ walletId: 'a' }),
    failed('quota'),
    { notice: 'walletAlreadyOnPhone', error: 'quota' },
  ],
  [new WalletRecreationBlocked({ message: '' }), null, { notice: null, error: 'engineBusy' }],
  [new WalletRecreationFailed({ message: '' }), null, { notice: null, error: 'restoreFailed' }],
])('a wallet that is brought back: %s', async (recreation, outcome, expected) => {
  await open();
  restoreToThisDevice.mockResolvedValue(new RestoreToDeviceOutcome({ recreation, outcome }));
  await send(new CloudBackupRestoreWalletRequested({ fingerprint }));
  expect(bloc.state).toMatchObject({ status: 'ready', ...expected });
});

test('a wallet that has left the backup leaves the list', async () => {
  await open();
  restoreToThisDevice.mockRejectedValue(new CloudStoreException('notFound', ''));
  // The wallet is gone from the engine too, so the list that is read after the failure comes back
  // empty.
  engine.wallets = [];
  await send(new CloudBackupRestoreWalletRequested({ fingerprint }));
  expect(bloc.state).toMatchObject({ status: 'ready', error: 'walletGone', remoteWallets: [] });
});

test('a wallet is removed only after the PIN, and what was given up stays given up', async () => {
  await open();
  // Nothing waits for a proof yet, so the PIN mustn't even reach the check.
  await send(new CloudBackupReauthWithPin({ pin: '135790' }));
  expect(reauthenticate).not.toHaveBeenCalled();

  // Queued for the first PIN that is checked, "111111" below. The 5,000 starts the cooldown that
  // the state must show, while the request goes on waiting.
  reauthenticate.mockResolvedValueOnce(fail(new AuthFailure('no', 5_000)));
  await send(new CloudBackupRemoveWalletRequested({ fingerprint }));
  expect(bloc.state).toMatchObject({ status: 'reauth', isAskingForPin: true });
  await send(new CloudBackupReauthWithPin({ pin: '111111' }));
  expect(bloc.state).toMatchObject({ status: 'reauth', error: 'wrongPin', pendingFingerprint: fingerprint });
  expect(bloc.state.pinCooldown?.isActive).toBe(true);

  // Keeps the proof for the removal open while the user cancels it and asks to erase instead. When
  // it resolves at last, it must not count for the erasing, which still waits for a PIN of its
  // own.
  const proof = Promise.withResolvers<Result<void>>();
  reauthenticate.mockReturnValueOnce(proof.promise);
  await send(new CloudBackupReauthWithPin({ pin: '135790' }));
  await send(new CloudBackupReauthCancelled());
  await send(new CloudBackupEraseRequested());
  proof.resolve(ok());
  await settle();
  expect(bloc.state).toMatchObject({ status: 'reauth', pending: 'eraseBackup', pendingFingerprint: null });
  // Neither the removal that was given up nor the erasing has reached the engine.
  expect(engine.calls).toEqual([]);

  await send(new CloudBackupReauthWithPin({ pin: '135790' }));
  // An erased backup has nothing left to read, so no "verify" follows.
  expect(engine.calls).toEqual(['erase']);
  expect(bloc.state).toMatchObject({ status: 'ready', notice: 'erased', pending: null, remoteWallets: [] });
});

test('the sensor is asked over the settings, and the PIN after it on one steady page', async () => {
  hasBiometrics = true;
  await open();
  reauthenticate.mockResolvedValueOnce(fail(new AuthFailure('cancelled')));
  // Added without settling, so that the state during the sensor's prompt can be seen. It isn't
  // asking for a PIN then, and so the settings stay in view.
  bloc.add(new CloudBackupRemoveWalletRequested({ fingerprint }));
  expect(bloc.state).toMatchObject({ status: 'authenticating', isAskingForPin: false });
  await settle();
  // Dismissing the sensor leads to the PIN without an error.
  expect(bloc.state).toMatchObject({ status: 'reauth', biometricFailed: true, error: null });
  bloc.add(new CloudBackupReauthWithPin({ pin: '135790' }));
  // The status is the same as during the sensor's prompt, but isAskingForPin is now true, which
  // keeps the PIN page in place while the PIN is checked.
  expect(bloc.state).toMatchObject({ status: 'authenticating', isAskingForPin: true });
  await settle();
  expect(engine.calls).toEqual([`remove ${fingerprint}`, 'verify']);
});

test('the work of others is shown, and what came of it', async () => {
  await open();
  engine.wallets = wallets.slice(1);
  const upload = Promise.withResolvers<void>();
  engine.before = () => upload.promise;
  // Started on the engine and not through the bloc, as another part of the app would. The bloc
  // hears of it and marks the work as mirrored.
  void engine.sync();
  await settle();
  expect(bloc.state).toMatchObject({ status: 'working', work: 'backingUp', workMirrored: true });
  // Ignored during the work of others. The single "verify" below is the bloc reading the list
  // again afterwards, which is why the notice stays null and not "checked".
  await send(new CloudBackupCheckRequested());
  upload.resolve();
  await settle();
  expect(bloc.state).toMatchObject({
    status: 'ready',
    work: null,
    notice: null,
    remoteWallets: engine.wallets,
  });
  expect(engine.calls).toEqual(['sync', 'verify']);
});

// Unlike a check, these requests aren't lost when they arrive during mirrored work.
test.each<[string, CloudBackupSettingsEvent, string]>([
  ['added back', new CloudBackupAddBackRequested({ walletId: 'zano_0' }), 'add zano_0'],
  ['removed', new CloudBackupRemoveWalletRequested({ fingerprint }), `remove ${fingerprint}`],
])(
  'a wallet is %s also when others began to back up before the user had confirmed',
  async (_, event, call) => {
    await open();
    const upload = Promise.withResolvers<void>();
    engine.before = () => upload.promise;
    void engine.sync();
    await settle();
    expect(bloc.state.workMirrored).toBe(true);
    await send(event);
    // The upload ends before the PIN is sent, so the end of the others' work must not wipe out the
    // request that waits for it.
    upload.resolve();
    await send(new CloudBackupReauthWithPin({ pin: '135790' }));
    // The list also holds the "sync" of the others, so it is searched and not compared as a whole.
    expect(engine.calls).toContain(call);
    expect(bloc.state).toMatchObject({ status: 'ready', work: null, pending: null });
    // One pattern serves both rows: walletAddedBack for the first, walletRemoved for the second.
    expect(bloc.state.notice).toMatch(/^wallet(AddedBack|Removed)$/);
  },
);

test('a page that opens while the backup runs shows that, and its wallets afterwards', async () => {
  const upload = Promise.withResolvers<void>();
  engine.before = () => upload.promise;
  // Runs before the bloc exists, so the bloc must learn of it from the engine's present state and
  // not only from later changes.
  const sync = engine.sync();
  await open();
  expect(bloc.state).toMatchObject({ status: 'working', work: 'backingUp', remoteWalletsLoaded: false });
  upload.resolve();
  await sync;
  await settle();
  expect(bloc.state).toMatchObject({ status: 'ready', work: null, remoteWallets: wallets });
});

test('an account that doesn’t answer keeps nobody from the page', async () => {
  // Only the timeouts are faked. setImmediate stays real, or settle would never return.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const answer = Promise.withResolvers<CloudAccountStatus>();
  accountStatus.mockReturnValue(answer.promise);
  await open();
  expect(bloc.state.status).toBe('loading');
  // By now the bloc has stopped waiting for the account and shows the page as not linked, with the
  // wallets it could read.
  await vi.advanceTimersByTimeAsync(500);
  vi.useRealTimers();
  await settle();
  expect(bloc.state).toMatchObject({ status: 'ready', accountLinked: false, remoteWallets: wallets });
  // The late answer isn't thrown away: it still links the account on the page that is already
  // open.
  answer.resolve(account);
  await settle();
  expect(bloc.state.accountLinked).toBe(true);
});
