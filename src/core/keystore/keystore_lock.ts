import { Turns } from '#/toolkit/turns';

/** By path. */
const locks = new Map<string, Turns>();

/** Runs the actions on one key file one after the other, in the order of the calls. */
export function withKeystoreLock<T>(path: string, action: () => Promise<T>): Promise<T> {
  const turns = locks.get(path) ?? new Turns();
  locks.set(path, turns);
  return turns.take(action);
}
