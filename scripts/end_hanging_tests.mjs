import { writeSync } from 'node:fs';
import { setInterval } from 'node:timers';
import { isMainThread, Worker, workerData } from 'node:worker_threads';

// Runs first in the process of every test file. Vitest's own time limits need a process that still answers, and
// know none for an import: here a thread ends the process that loops without end or never gets done.
const longestSilence = 30_000;
const longestRun = 600_000;

if (isMainThread) {
  const pulse = new Int32Array(new SharedArrayBuffer(4));
  new Worker(new URL(import.meta.url), { workerData: pulse }).unref();
  setInterval(() => {
    Atomics.add(pulse, 0, 1);
    Atomics.notify(pulse, 0);
  }, 1_000).unref();
} else {
  const pulse = /** @type {Int32Array} */ (workerData);
  let isSilent = false;
  while (!isSilent && performance.now() < longestRun) {
    isSilent = Atomics.wait(pulse, 0, Atomics.load(pulse, 0), longestSilence) === 'timed-out';
  }
  const reason = isSilent ? `did not answer for ${longestSilence / 1_000} s` : 'ran for too long';
  writeSync(2, `A test file ${reason} and was ended.\n`);
  process.kill(process.pid, 'SIGKILL');
}
