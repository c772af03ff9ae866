import { expect, test } from 'vitest';
import { flushFolder, syncFolder } from './atomic_file';

test.runIf(process.platform === 'linux')('a drive that can’t write names durably is no failure', async () => {
  // Answers as some drives of a network do.
  await syncFolder('/proc');
  flushFolder('/proc');
  await expect(syncFolder('/proc/none')).rejects.toThrow('ENOENT');
  expect(() => flushFolder('/proc/none')).toThrow('ENOENT');
});
