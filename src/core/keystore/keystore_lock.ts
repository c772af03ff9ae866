import { deferred } from '#/toolkit/deferred';

/** Path to the end of the last action that was asked for there. */
const locks = new Map<string, Promise<void>>();

/** Runs the actions on one key file one after the other, in the order of the calls. */
export async function withKeystoreLock<T>(path: string, action: () => Promise<T>): Promise<T> {
  const earlier = locks.get(path);
  const { promise: end, resolve } = deferred();
  locks.set(path, end);
  await earlier;
  try {
    return await action();
  } finally {
    resolve();
    if (locks.get(path) === end) {
      locks.delete(path);
    }
  }
}
