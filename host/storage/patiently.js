import { setTimeout as wait } from 'node:timers/promises';

const pauseMs = 20;
const longestMs = 5_000;

/**
 * Moves, replaces or deletes a file, or opens it to write into it. Windows may refuse that while somebody has the file open,
 * and virus scanners, indexers and backups look into each one that changes, for a moment.
 * @template T
 * @param {() => Promise<T>} change
 * @returns {Promise<T>}
 */
export async function patiently(change) {
  for (const since = Date.now(); ; ) {
    try {
      return await change();
    } catch (error) {
      throwUnlessBusy(error);
      await wait(pauseMs);
      throwWhenLate(error, since);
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
  for (const since = Date.now(); ; ) {
    try {
      return change();
    } catch (error) {
      throwUnlessBusy(error);
      Atomics.wait(clock, 0, 0, pauseMs);
      throwWhenLate(error, since);
    }
  }
}

/** @param {unknown} error */
function throwUnlessBusy(error) {
  const { code = '' } = /** @type {NodeJS.ErrnoException} */ (error);
  if (process.platform !== 'win32' || !['EPERM', 'EACCES', 'EBUSY'].includes(code)) {
    throw error;
  }
}

/**
 * Asked after the pause: the computer may have slept through it, and somebody else may have written there since.
 * @param {unknown} error
 * @param {number} since
 */
function throwWhenLate(error, since) {
  if (Date.now() - since > longestMs) {
    throw error;
  }
}
