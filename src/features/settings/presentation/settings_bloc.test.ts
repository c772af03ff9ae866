/*
 * Tests the settings bloc over a real wallet registry, active wallet store and reminder store on a
 * fake device, while renaming, deleting and the other services are replaced by small functions.
 * Before each test the registry is filled with two wallets and the Solana one is made active.
 * load() then builds a bloc, sends the load event and waits for the result. A second load() in the
 * same test acts like opening the settings again over the same storage.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { WalletFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import type { RenameWalletParams } from '#/core/lifecycle/rename_wallet';
import { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import { StorageLosses } from '#/core/storage/storage_losses';
import { AppLogger } from '#/core/utils/logger';
import { BackupReminderStore } from '#/core/wallet_data/backup_reminder_store';
import { DuressStatus } from '#/features/duress/domain/duress_status';
import { StorageMessages } from '#/l10n/storage_messages';
import { createFakeDevice, type FakeDevice } from '#/platform/fake_device';
import type { CloudBackupStatus } from '../domain/cloud_backup_status';
import { SettingsBloc } from './settings_bloc';
import {
  SettingsBackupReminderDismissed,
  SettingsLoadRequested,
  SettingsWalletDeleteRequested,
  SettingsWalletRenamed,
} from './settings_event';

/**
 * One failure serves both renaming and deleting, so that the same sentence comes up twice in a
 * row.
 */
const refused = new WalletFailure('the disk is gone');

let device: FakeDevice;
let registry: WalletRegistry;
let activeWallet: ActiveWalletStore;
/**
 * These mocks are made once for all tests, so beforeEach has to reset them or calls would carry
 * over.
 */
const renameWallet = vi.fn<(params: RenameWalletParams) => Promise<Result<void>>>();
const deleteWallet = vi.fn<(walletId: string) => Promise<Result<void>>>();
const onLateFailure = vi.fn<(message: string) => void>();
let losses: StorageLosses;

beforeEach(async () => {
  device = createFakeDevice();
  registry = new WalletRegistry(device.preferences);
  for (const coin of [CoinType.zano, CoinType.solana]) {
    await registry.add({
      id: coin.name,
      coin,
      displayName: coin.displayName,
      createdAt: 0,
      backupConfirmed: false,
    });
  }
  activeWallet = new ActiveWalletStore(device.preferences, registry);
  await activeWallet.write('solana');
  // By default renaming really changes the registry, so that the bloc and later loads can see the
  // new name.
  renameWallet.mockReset().mockImplementation(async ({ walletId, displayName }) => {
    await registry.rename(walletId, displayName);
    return ok();
  });
  // No default result is set: a test that deletes has to supply one first.
  deleteWallet.mockReset();
  onLateFailure.mockReset();
  losses = new StorageLosses();
});
// One test puts in a log function of its own, which mustn't reach into the next.
afterEach(() => AppLogger.init());

type Parts = ConstructorParameters<typeof SettingsBloc>[0];

/**
 * The parts passed in are spread last and so replace the defaults. Left alone, the bloc has no
 * cloud backup and no duress mode.
 */
async function load(parts: Partial<Parts> = {}): Promise<SettingsBloc> {
  const { preferences, clock } = device;
  const bloc = new SettingsBloc({
    clock,
    biometrics: { isEnabled: async () => true },
    activeWallet,
    registry,
    backupReminder: new BackupReminderStore(preferences, clock),
    sharedNotes: { isEnabled: () => false },
    readCloudStatus: null,
    duress: null,
    restorableDecoys: async () => 0,
    renameWallet: { call: renameWallet },
    deleteWallet: { call: deleteWallet },
    onLateFailure,
    losses,
    ...parts,
  });
  expect(bloc.state.activeWalletId).toBe(activeWallet.activeWalletId); // For the first frame.
  // The first expectation runs before this event: the active wallet's id has to be there without
  // any loading.
  bloc.add(new SettingsLoadRequested());
  await vi.waitFor(() => expect(bloc.state.status).toBe('loaded'));
  return bloc;
}

test('the open wallet is shown at once, and the rest when it is known', async () => {
  const bloc = await load();
  expect(bloc.state).toMatchObject({
    activeCoin: CoinType.solana,
    walletName: 'Solana',
    biometricEnabled: true,
    showBackupReminder: true,
    duressAvailable: false,
    cloudBackupAvailable: false,
  });
  await activeWallet.clear();
  bloc.add(new SettingsLoadRequested());
  // There is no await between the event and this check, so the loading state must come at once.
  // With no active wallet the name is empty, and once loading is done there is nothing to remind
  // of.
  expect(bloc.state).toMatchObject({ status: 'loading', activeCoin: CoinType.zano, walletName: '' });
  await vi.waitFor(() => expect(bloc.state.showBackupReminder).toBe(false));
});

/**
 * Enabled, covering no wallet and in no need of attention, unless a test says otherwise.
 */
const cloud = (changes: Partial<CloudBackupStatus>): CloudBackupStatus => ({
  enabled: true,
  covers: () => false,
  needsAttention: () => false,
  ...changes,
});

// A backup that is off stays 'off' even if it claims to need attention. The reminder goes away
// only in the row where the open wallet is covered. The third row passes a real check of the
// clock: it needs a time above 0 to be handed in. A status of null stands for a read that fails,
// which counts as off while the cloud stays available.
test.each([
  ['off', cloud({ enabled: false, needsAttention: () => true }), 'off', true],
  ['healthy', cloud({ covers: (id) => id === 'solana' }), 'on', false],
  ['in need of attention', cloud({ needsAttention: (now) => now > 0 }), 'needsAttention', true],
  ['unreadable', null, 'off', true],
])('a cloud backup that is %s', async (_, status, cloudBackup, showBackupReminder) => {
  const readCloudStatus = async () => status ?? Promise.reject(new TypeError());
  const { state } = await load({ readCloudStatus });
  expect(state).toMatchObject({ cloudBackupAvailable: true, cloudBackup, showBackupReminder });
});

// Decoys count as present when the mode is set up, on or off, or when the backup holds some:
// 'none' with 2 gives true, 'off' with 0 as well. A null state stands for a read that fails, and
// then even 2 decoys in the backup give false.
test.each([
  ['none', 0, { duressOn: false, duressHasDecoys: false }],
  ['none', 2, { duressOn: false, duressHasDecoys: true }],
  ['off', 0, { duressOn: false, duressHasDecoys: true }],
  ['on', 0, { duressOn: true, duressHasDecoys: true }],
  [null, 2, { duressOn: false, duressHasDecoys: false }],
] as const)('duress mode "%s" with %i decoys in the backup', async (state, restorable, expected) => {
  const lines: string[] = [];
  AppLogger.init(({ message }) => lines.push(message));
  const status = async () =>
    state ? DuressStatus.none.copyWith({ state }) : Promise.reject(new TypeError('a secret'));
  const bloc = await load({ duress: { status }, restorableDecoys: async () => restorable });
  expect(bloc.state).toMatchObject({ duressAvailable: true, ...expected });
  // The log names the type of the error but not its message, which could hold something private.
  // The exact comparison would catch 'a secret' in the line.
  expect(lines).toEqual(state ? [] : ['Settings: duress state unreadable (TypeError).']);
});

test('a name is stored without spaces around it, and one of spaces not at all', async () => {
  const bloc = await load();
  bloc.add(new SettingsWalletRenamed({ name: '   ' }));
  expect(renameWallet).not.toHaveBeenCalled();
  // The name reaches both the bloc's state and the registry as 'Holidays'.
  bloc.add(new SettingsWalletRenamed({ name: ' Holidays ' }));
  await vi.waitFor(() => expect(bloc.state.walletName).toBe('Holidays'));
  expect(registry.byId('solana')?.displayName).toBe('Holidays');
});

test('a wallet that is renamed while the settings are read keeps the new name', async () => {
  // Holds back the biometrics answer, so that the second bloc stays in the middle of its loading
  // for as long as the test wants.
  const isEnabled: PromiseWithResolvers<boolean> = Promise.withResolvers();
  const bloc = await load();
  const slow = load({ biometrics: { isEnabled: () => isEnabled.promise } });
  // The first bloc renames while the second still loads. The rename must be finished before the
  // promise is resolved, or the test wouldn't show that a name read at the start gives way to the
  // newer one.
  bloc.add(new SettingsWalletRenamed({ name: 'Holidays' }));
  await vi.waitFor(() => expect(bloc.state.walletName).toBe('Holidays'));
  isEnabled.resolve(false);
  expect((await slow).state.walletName).toBe('Holidays');
});

test('each failure is said once, also when the same thing fails again', async () => {
  renameWallet.mockResolvedValue(fail(refused));
  deleteWallet.mockResolvedValue(fail(refused));
  const bloc = await load();
  const errors: Array<string | null> = [];
  // Listening starts after the load, so the list holds just what the two events bring.
  bloc.stream.listen(({ error }) => errors.push(error));
  bloc.add(new SettingsWalletRenamed({ name: 'Holidays' }));
  bloc.add(new SettingsWalletDeleteRequested());
  const sentence = refused.localizedMessage();
  // Each error is followed by null. Without that step back, the second, equal sentence would be no
  // change, and a listener could miss it.
  await vi.waitFor(() => expect(errors).toEqual([sentence, null, sentence, null]));
  expect(onLateFailure).not.toHaveBeenCalled();
});

test('a deletion that fails after the wallet was closed is still reported', async () => {
  // The deletion stays open until the test resolves it, which leaves time to close the bloc in
  // between.
  const result: PromiseWithResolvers<Result<void>> = Promise.withResolvers();
  deleteWallet.mockReturnValue(result.promise);
  const bloc = await load();
  bloc.add(new SettingsWalletDeleteRequested());
  expect(deleteWallet).toHaveBeenCalledWith('solana');
  // A closed bloc can't show an error in its state any more, so the failure has to come through
  // onLateFailure, and exactly once.
  bloc.close();
  result.resolve(fail(refused));
  await vi.waitFor(() => expect(onLateFailure).toHaveBeenCalledExactlyOnceWith(refused.localizedMessage()));
});

test('a reminder that was put off belongs to the wallet', async () => {
  const bloc = await load();
  bloc.add(new SettingsBackupReminderDismissed());
  await vi.waitFor(() => expect(bloc.state.showBackupReminder).toBe(false));
  // A new bloc finds the dismissal in the preferences, so it isn't merely a matter of the first
  // one's state.
  expect((await load()).state.showBackupReminder).toBe(false);
  // The other wallet was never put off and still shows its reminder.
  await activeWallet.write('zano');
  expect((await load()).state.showBackupReminder).toBe(true);
  // Seven days are 604,800,000 milliseconds. After them the reminder of the first wallet is due
  // again.
  device.clock.advance(7 * 24 * 3_600_000);
  await activeWallet.write('solana');
  expect((await load()).state.showBackupReminder).toBe(true);
});

test('what a full disk refuses counts all the same, and the user hears of the disk', async () => {
  const bloc = await load();
  // Set after the load, so that only the dismissal meets the full disk.
  device.preferences.fail = () => new Error('ENOSPC');
  bloc.add(new SettingsBackupReminderDismissed());
  await vi.waitFor(() => expect(bloc.state.showBackupReminder).toBe(false));
  expect(losses.first).toBe(StorageMessages.notSaved);
  // A new bloc over the same preferences still sees the dismissal: the refused value counts for as
  // long as this preferences object lives.
  expect((await load()).state.showBackupReminder).toBe(false);
});
