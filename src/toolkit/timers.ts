import type { Cancel } from './cancel';

/** The longest wait that the platform's own timer keeps; it fires a longer one at once. */
const longestWait = 2 ** 31 - 1;

/** Runs `action` once after `delay` milliseconds, however long that is. */
export function startTimer(delay: number, action: () => void): Cancel {
  let timer: ReturnType<typeof setTimeout>;
  const wait = (left: number) => {
    timer = setTimeout(
      () => (left > longestWait ? wait(left - longestWait) : action()),
      Math.min(left, longestWait),
    );
  };
  wait(delay);
  return () => clearTimeout(timer);
}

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
