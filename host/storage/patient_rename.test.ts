/*
 * Lets the waiting and the blocking rename each fail once with EPERM and counts the calls. Both
 * file modules are mocked, so nothing moves on the disk.
 */
import { renameSync } from 'node:fs';
import { rename } from 'node:fs/promises';
import { expect, test, vi } from 'vitest';
import { renamePatiently, renamePatientlySync } from './patient_rename';

vi.mock('node:fs');
vi.mock('node:fs/promises');

const busy = Object.assign(new Error('A virus scanner has it'), { code: 'EPERM' });

test('a file on Windows that somebody looks into is moved a moment later', async () => {
  // On another platform the first EPERM would be thrown at once.
  vi.stubGlobal('process', { platform: 'win32' });
  vi.mocked(rename).mockRejectedValueOnce(busy);
  await renamePatiently('new', 'old');
  expect(rename).toHaveBeenCalledTimes(2);
  vi.mocked(renameSync).mockImplementationOnce(() => {
    throw busy;
  });
  renamePatientlySync('new', 'old');
  expect(renameSync).toHaveBeenCalledTimes(2);
});
