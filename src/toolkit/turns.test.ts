/*
 * Checks that Turns keeps its order past a failure and lets go of a result once the caller has it.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { expect, test, vi } from 'vitest';
import { Turns } from './turns';

test('work runs in its order, also after some that failed', async () => {
  const turns = new Turns();
  const done: number[] = [];
  const failing = turns.take(() => Promise.reject(new Error('refused')));
  void turns.take(async () => done.push(1));
  void turns.take(async () => done.push(2));
  await expect(failing).rejects.toThrow('refused');
  await turns.settled();
  expect(done).toEqual([1, 2]);
});

test('what the last work gave is not kept', async () => {
  setFlagsFromString('--expose-gc');
  // The flag affects only contexts created after it is set, so gc is fetched from a new one.
  const collectGarbage: () => void = runInNewContext('gc');
  const turns = new Turns();
  // Only the WeakRef leaves the callback; a variable with the array itself would keep it alive.
  const given = await turns.take(async () => ['secret words']).then((secret) => new WeakRef(secret));
  await vi.waitFor(() => {
    collectGarbage();
    // Comparing first hands expect a boolean, not the array.
    expect(given.deref() === undefined).toBe(true);
  });
  await turns.settled();
});
