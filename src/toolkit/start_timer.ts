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
