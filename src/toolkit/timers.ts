import type { Cancel } from './cancel';
import { startTimer } from './start_timer';

export { startTimer };

/** Calls `run` after each period until it is cancelled. */
export function startPeriodicTimer(periodMs: number, run: () => void): Cancel {
  let cancel: Cancel;
  const next = () => {
    cancel = startTimer(periodMs, () => {
      next();
      run();
    });
  };
  next();
  return () => cancel();
}

export function delay(delayMs: number): Promise<void> {
  return new Promise((resolve) => {
    startTimer(delayMs, resolve);
  });
}

/**
 * What `work` gives, or what `onTimeout` gives (or throws) when that takes too long. The work itself goes on; its
 * late answer, good or bad, is dropped here.
 */
export function withTimeLimit<T, U>(work: Promise<T>, limitMs: number, onTimeout: () => U): Promise<T | U> {
  return new Promise((resolve, reject) => {
    const cancel = startTimer(limitMs, () => {
      try {
        resolve(onTimeout());
      } catch (error) {
        reject(error);
      }
    });
    work.then(resolve, reject).finally(cancel);
  });
}
