/*
 * Tests the way to a saved backup file: prove who you are, choose a password, export, find a
 * place, mark as saved. The service, the port and the authentication are mocks that succeed by
 * default, and a test queues the failures it needs for single calls. Each test starts with a cubit
 * that has been started and waits for the PIN or a finger, so most begin with reauthWithPin. The
 * mocks' call counts show which steps were not reached.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { BackupFilePortException } from '#/core/backup/file/backup_file_port';
import {
  FileBackupExported,
  type FileBackupExportResult,
  FileBackupIncomplete,
  FileBackupInterrupted,
  FileBackupNothingToBackUp,
  FileBackupReceipt,
} from '#/core/backup/file/file_backup_results';
import { AuthFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { sampleWallets } from '#/features/duress/testing/sample_wallets';
import { CreateBackupFileCubit } from './create_backup_file_cubit';

const password = 'a horse, a battery';
/**
 * The same object must come back in markSaved, which proves that the saved file is the one that
 * was exported.
 */
const receipt = new FileBackupReceipt({ walletIds: ['a'], profileGeneration: 1 });
const exported = new FileBackupExported({ bytes: Uint8Array.of(1), fileName: 'a.twbackup', receipt });

const service = {
  export: vi.fn<(password: string) => Promise<FileBackupExportResult>>(),
  markSaved: vi.fn(async () => {}),
};
/**
 * True means saved, false that the user chose no place, and a rejection that writing failed.
 */
const save = vi.fn<() => Promise<boolean>>();
const reauthenticate = vi.fn<() => Promise<Result<void>>>();
let cubit: CreateBackupFileCubit;

beforeEach(async () => {
  // Clears the recorded calls but keeps implementations, which is why markSaved needs no new one
  // below.
  vi.clearAllMocks();
  service.export.mockResolvedValue(exported);
  save.mockResolvedValue(true);
  reauthenticate.mockResolvedValue(ok(undefined));
  cubit = new CreateBackupFileCubit({
    service,
    port: { save },
    checkOptions: { call: async () => ok(true) },
    reauthenticate: { call: reauthenticate },
  });
  await cubit.start();
});

test('nobody comes to the password without the PIN or a finger', async () => {
  // Two equal, valid passwords change nothing while the step is still reauth.
  await cubit.save(password, password);
  expect(cubit.state).toMatchObject({ step: 'reauth', biometricAvailable: true });
  // The number given with the failure starts the cooldown that is checked below.
  reauthenticate.mockResolvedValueOnce(fail(new AuthFailure('', 5_000)));
  await cubit.reauthWithPin('000000');
  expect(cubit.state).toMatchObject({ step: 'reauth', error: 'wrongPin', authenticating: false });
  expect(cubit.state.pinCooldown?.isActive).toBe(true);
  reauthenticate.mockResolvedValueOnce(fail(new AuthFailure('')));
  // A failed finger sets a flag of its own and clears the PIN error, so the two are told apart.
  await cubit.reauthWithBiometrics();
  expect(cubit.state).toMatchObject({ step: 'reauth', error: null, biometricFailed: true });
  await cubit.reauthWithPin('111111');
  expect(cubit.state.step).toBe('password');
  expect(service.export).not.toHaveBeenCalled();
});

// The first two pairs also differ from each other, yet the error names the length: 'a horse' has 7
// characters, and 257 is one case of too many. The last pair has a valid length and fails on the
// added dot.
test('the length of a password is told before a difference, and both before anything is made', async () => {
  await cubit.reauthWithPin('111111');
  for (const [first, second, error] of [
    ['a horse', 'another', 'passwordTooShort'],
    ['a'.repeat(257), '', 'passwordTooLong'],
    [password, `${password}.`, 'passwordMismatch'],
  ] as const) {
    await cubit.save(first, second);
    expect(cubit.state.error).toBe(error);
    // An edit takes the error away at once, without a new check.
    cubit.passwordEdited();
    expect(cubit.state.error).toBeNull();
  }
  expect(service.export).not.toHaveBeenCalled();
});

test('a file that found no place is offered again, until the password changes, and only a saved one counts', async () => {
  await cubit.reauthWithPin('111111');
  // The first try finds no place, which is no error; the second fails to write, which is one.
  save.mockResolvedValueOnce(false).mockRejectedValueOnce(new BackupFilePortException('failed', 'full'));
  await cubit.save(password, password);
  expect(cubit.state).toMatchObject({ step: 'password', error: null });
  await cubit.save(password, password);
  expect(cubit.state).toMatchObject({ step: 'password', error: 'saveFailed' });
  // Two tries to save shared a single export, and neither was marked as saved.
  expect([service.export.mock.calls.length, service.markSaved.mock.calls.length]).toEqual([1, 0]);
  // The kept file was made with the old password, so an edit drops it, even if the same text is
  // entered again. The next save exports a second time.
  cubit.passwordEdited();
  // The file is already in its place, so failing to note that doesn't keep the step from becoming
  // saved.
  service.markSaved.mockRejectedValueOnce(new Error('full'));
  await cubit.save(password, password);
  expect(service.export).toHaveBeenCalledTimes(2);
  expect(service.markSaved).toHaveBeenCalledWith(receipt);
  expect(cubit.state).toMatchObject({ step: 'saved', fileName: 'a.twbackup' });
});

test('wallets that can’t be read are named, and left out only when the user says so', async () => {
  await cubit.reauthWithPin('111111');
  // Makes the backup without the wallets that can't be read. It stands for the user's consent, so
  // it must not run by itself.
  const proceed = vi.fn(async () => exported);
  const unreadable = sampleWallets(2);
  service.export.mockResolvedValue(new FileBackupIncomplete({ unreadable, readable: 1, proceed }));
  await cubit.save(password, password);
  expect(cubit.state).toMatchObject({
    step: 'unreadable',
    readable: 1,
    unreadable: ['Zano Wallet', 'Savings for a journey around the whole world'],
  });
  // Declining leads back to the password with the names cleared, and the port was not asked for a
  // place.
  cubit.dropUnreadable();
  expect(cubit.state).toMatchObject({ step: 'password', unreadable: [] });
  expect(save).not.toHaveBeenCalled();
  await cubit.save(password, password);
  // The second save meets the same unreadable wallets; going on this time exports through proceed
  // and saves the result.
  await cubit.backUpTheOthers();
  expect(cubit.state.step).toBe('saved');
});

test('what keeps the file from being made is told, and who has left is asked for no place', async () => {
  await cubit.reauthWithPin('111111');
  // A rejected export and an interrupted one end in the same error, while having nothing to back
  // up gets its own. All three leave the user at the password, ready for another try.
  for (const [result, error] of [
    [Promise.reject(new Error('disk')), 'failed'],
    [Promise.resolve(new FileBackupInterrupted()), 'failed'],
    [Promise.resolve(new FileBackupNothingToBackUp()), 'nothingToBackUp'],
  ] as const) {
    service.export.mockReturnValueOnce(result);
    await cubit.save(password, password);
    expect(cubit.state).toMatchObject({ error, step: 'password' });
  }
  // Not awaited, so that the cubit closes while the export is still under way. The export then
  // finishes, but no file dialog may open for a screen that is gone.
  const saving = cubit.save(password, password);
  cubit.close();
  await saving;
  expect(save).not.toHaveBeenCalled();
});
