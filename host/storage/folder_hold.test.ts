/*
 * Lets several holds compete for one folder within a single process. `place` plays the machine
 * each is on, and a beat too slow to come during the test plays a dead holder.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { FolderHold, type HoldOptions } from './folder_hold';

const log = { info: () => {}, warn: () => {} };
let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'wallet-hold-'));
  return () => rm(folder, { recursive: true });
});

async function take(options: HoldOptions): Promise<FolderHold | null> {
  const hold = await FolderHold.take(folder, log, options);
  onTestFinished(() => hold?.release());
  return hold;
}

/** It gives no sign of life any more, as if it had been killed or its computer slept. */
const silent = { beatEveryMs: 60_000 };

test('a folder that lives elsewhere is refused, and given away once its holder has ended', async () => {
  const first = await take({ place: 'a', beatEveryMs: 20 });
  await expect(take({ place: 'b' })).resolves.toBeNull();
  // The refused attempt must have left the holder's entry alone.
  await first?.confirm();
  await first?.release();
  await expect(take({ place: 'b' })).resolves.not.toBeNull();
});

test('a holder that has died is replaced at once in its own place, elsewhere when its time has run out', async () => {
  await take({ place: 'a', ...silent });
  // Needs no time limit: in its own place the folder's lock already rules out a living holder.
  await take({ place: 'a', ...silent });
  const start = performance.now();
  await expect(take({ place: 'b', runsOutAfterMs: 300 })).resolves.not.toBeNull();
  // Less than 300, because the time since the last beat counts towards the limit.
  expect(performance.now() - start).toBeGreaterThan(250);
  await expect(take({ place: 'c', runsOutAfterMs: 0 })).resolves.not.toBeNull();
});

test('whoever was taken for dead writes nothing more when it wakes', async () => {
  const sleeper = await take({ place: 'a', ...silent });
  const next = await take({ place: 'b', runsOutAfterMs: 0 });
  await expect(sleeper?.confirm()).rejects.toMatchObject({ code: 'TakenOver' });
  await sleeper?.lost;
  // Must not mark the new holder's entry as ended or overwrite it, which the last line checks.
  await sleeper?.release();
  await next?.confirm();
});
