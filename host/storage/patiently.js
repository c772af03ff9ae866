import { setTimeout as wait } from 'node:timers/promises';

const pauseMs = 20;
const longestMs = 5_000;

/**
 * Moves, replaces or deletes a file. Windows refuses that while somebody has the file open, and virus scanners, indexers and
 * backups look into each one that changes, for a moment.
 * @template T
 * @param {() => Promise<T>} change
 * @returns {Promise<T>}
 */
export async function patiently(change) {
  for (const since = Date.now(); ; await wait(pauseMs)) {
    try {
      return await change();
    } catch (error) {
      throwUnlessBusy(error, since);
    }
  }
}

/**
 * For a process or a thread that may stand still meanwhile.
 * @template T
 * @param {() => T} change
 * @returns {T}
 */
export function patientlySync(change) {
  const clock = new Int32Array(new SharedArrayBuffer(4));
  for (const since = Date.now(); ; Atomics.wait(clock, 0, 0, pauseMs)) {
    try {
      return change();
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
