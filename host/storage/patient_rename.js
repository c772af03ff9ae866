import { renameSync } from 'node:fs';
import { rename } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';

const pauseMs = 20;
const longestMs = 5_000;

/**
 * Windows moves and replaces no file that somebody has open, and virus scanners, indexers and backups look into each one
 * that changes, for a moment.
 * @param {string} from
 * @param {string} to
 */
export async function renamePatiently(from, to) {
  for (const since = Date.now(); ; await wait(pauseMs)) {
    try {
      return await rename(from, to);
    } catch (error) {
      throwUnlessBusy(error, since);
    }
  }
}

/**
 * For a process or a thread that may stand still meanwhile.
 * @param {string} from
 * @param {string} to
 */
export function renamePatientlySync(from, to) {
  const clock = new Int32Array(new SharedArrayBuffer(4));
  for (const since = Date.now(); ; Atomics.wait(clock, 0, 0, pauseMs)) {
    try {
      return renameSync(from, to);
    } catch (error) {
      throwUnlessBusy(error, since);
    }
  }
}

/**
 * @param {unknown} error
 * @param {number} since
 */
function throwUnlessBusy(error, since) {
  const { code = '' } = /** @type {NodeJS.ErrnoException} */ (error);
  const isBusy = process.platform === 'win32' && ['EPERM', 'EACCES', 'EBUSY'].includes(code);
  if (!isBusy || Date.now() - since > longestMs) {
    throw error;
  }
}
