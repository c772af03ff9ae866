import { setTimeout as wait } from 'node:timers/promises';

/** Ends early, and without an error, when the signal is aborted. */
export async function waitOrAbort(milliseconds: number, signal: AbortSignal): Promise<void> {
  await wait(milliseconds, null, { signal }).catch(() => {}); // Only the signal makes it fail.
}
