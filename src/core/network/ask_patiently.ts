import { HttpFailure } from '#/platform/http/http_client';
import { delay } from '#/toolkit/timers';

/** How long it waits, each time that a server wants fewer requests. */
export const usualPauses: readonly number[] = [600, 1_800];

/** Asks again after each of the pauses, as long as the server only wants fewer requests. */
export async function askPatiently<T>(ask: () => Promise<T>, pauses: readonly number[]): Promise<T> {
  for (let retry = 0; ; retry += 1) {
    try {
      return await ask();
    } catch (error) {
      const pause = pauses[retry];
      if (pause === undefined || !isRateLimit(error)) {
        throw error;
      }
      await delay(pause);
    }
  }
}

export function isRateLimit(error: unknown): boolean {
  return error instanceof HttpFailure && error.status === 429;
}
