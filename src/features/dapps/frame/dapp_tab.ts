import type { DeviceClock } from '#/platform/clock/device_clock';
import { Lanes } from '#/toolkit/lanes';
import { Turns } from '#/toolkit/turns';

/** In characters. A message of a megabyte is still one that somebody can read and sign. */
export const longestPayload = 4_000_000;

const patience = 3;
const restMs = 30_000;

/**
 * The browser's tab, as the wallet knows it. Its pages may be hostile: whatever they ask, the person always reaches the
 * way out between two sheets.
 */
export class DappTab {
  /** Reads of the wallet wait for each other here, so that no page keeps the wallet busy for everybody else. */
  readonly reads = new Turns();
  /** Questions to the user's node: a page that sends thousands would cost the wallet that node. */
  readonly nodeReads = new Lanes(4);
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  #isAsking = false;
  #refusals = 0;
  #lastRefusal = 0;

  constructor(
    readonly id: string,
    clock: Pick<DeviceClock, 'elapsed'>,
  ) {
    this.#clock = clock;
  }

  /** One sheet at a time. */
  get isAsking(): boolean {
    return this.#isAsking;
  }

  /** Its last sheets were all refused, or went by themselves. For a while there is no further one. */
  get isResting(): boolean {
    return this.#refusals >= patience && this.#clock.elapsed() - this.#lastRefusal < restMs;
  }

  /** `ask` gives whether the person said yes. */
  async ask<T>(ask: () => Promise<T>, isYes: (answer: T) => boolean): Promise<T> {
    this.#isAsking = true;
    let isRefused = true;
    try {
      const answer = await ask();
      isRefused = !isYes(answer);
      return answer;
    } finally {
      this.#isAsking = false;
      this.#refusals = isRefused ? this.#refusals + 1 : 0;
      this.#lastRefusal = this.#clock.elapsed();
    }
  }
}
