import { setTimeout as wait } from 'node:timers/promises';

/** Ends early when the engine is reset. */
export async function waitOrReset(milliseconds: number, reset: AbortSignal): Promise<void> {
  await wait(milliseconds, null, { signal: reset }).catch(() => {}); // Only a reset makes it fail.
}
