/*
 * Drives the cubit through its steps with a mocked service and a pick function that each test can
 * replace. The service accepts only the password 'right', and the tests look at the state once a
 * call has finished, not at the steps passed on the way.
 */
import { expect, test, vi } from 'vitest';
import { BackupFilePortException, type PickedBackupFile } from '#/core/backup/file/backup_file_port';
import { FileBackupException } from '#/core/backup/file/file_backup_exception';
import { FileBackupContents } from '#/core/backup/file/file_backup_results';
import { OpenBackupFileCubit } from './open_backup_file_cubit';

/**
 * The cubit hands the contents on without reading them, so an empty value will do.
 */
const contents = new FileBackupContents({} as never);
const bytes = Uint8Array.of(1);

function newCubit(pick: () => Promise<PickedBackupFile | null> = async () => ({ bytes })) {
  const service = {
    inspect: vi.fn(async () => ({ createdAtMs: 5 })),
    open: vi.fn(async (_: Uint8Array, password: string) => {
      if (password !== 'right') {
        throw new FileBackupException('wrongPassword', '');
      }
      return contents;
    }),
  };
  return { service, cubit: new OpenBackupFileCubit({ service, port: { pick } }) };
}

test('a file opens with its password, which can be tried again', async () => {
  const { cubit, service } = newCubit();
  await cubit.pick();
  expect(cubit.state).toMatchObject({ step: 'password', createdAtMs: 5 });
  // An empty password must stop before the service, which can only be checked ahead of the first
  // real attempt.
  await cubit.open('');
  expect(service.open).not.toHaveBeenCalled();
  await cubit.open('wrong');
  expect(cubit.state).toMatchObject({ step: 'password', error: 'wrongPassword' });
  cubit.passwordEdited();
  expect(cubit.state.error).toBeNull();
  // A plain Error comes out as 'failed'. The next try succeeds without another pick, because the
  // cubit still has the bytes.
  service.open.mockRejectedValueOnce(new Error('worker'));
  await cubit.open('right');
  expect(cubit.state).toMatchObject({ step: 'password', error: 'failed' });
  await cubit.open('right');
  expect(cubit.state).toMatchObject({ step: 'opened', contents });
});

// Here pick itself fails, and only the kind 'tooLarge' is turned into 'notABackup'.
test.each([
  [new BackupFilePortException('tooLarge', ''), 'notABackup'],
  [new BackupFilePortException('failed', 'no handler'), 'failed'],
  [new Error('gone'), 'failed'],
])('%s: the file is rejected as "%s"', async (failure, error) => {
  const { cubit } = newCubit(() => Promise.reject(failure));
  await cubit.pick();
  expect(cubit.state).toMatchObject({ step: 'rejected', error });
});

test('nobody is asked for the password of something else, and a cancelled choice is no error', async () => {
  const { cubit, service } = newCubit();
  // The file is picked, but inspect refuses it, so the step 'password' is never reached.
  service.inspect.mockRejectedValueOnce(new FileBackupException('needsNewerApp', ''));
  await cubit.pick();
  expect(cubit.state).toMatchObject({ step: 'rejected', error: 'needsNewerApp' });
  const cancelled = newCubit(async () => null).cubit;
  await cancelled.pick();
  expect(cancelled.state).toMatchObject({ step: 'cancelled', error: null });
});
