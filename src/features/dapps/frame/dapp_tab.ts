import type { DeviceClock } from '#/platform/clock/device_clock';
import { Lanes } from '#/toolkit/lanes';
import { delay } from '#/toolkit/timers';
import { Turns } from '#/toolkit/turns';

/** In characters. A message of a megabyte is still one that somebody can read and sign. */
export const longestPayload = 4_000_000;

/** In characters. Few messages and few answers are longer. */
const usualLength = 100_000;
/** The app reads and writes so many in a small part of that time. */
const charactersPerMs = 5_000;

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
  readonly #pauses = new Turns();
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

  /**
   * A pause beside each large request and each large answer. With one megabyte after the other, a page would else bring the
   * whole app to a halt, and nobody could leave it. Nobody waits for what a page that has gone had asked.
   */
  async pauseFor(length: number, hasLeft: () => boolean): Promise<void> {
    if (length > usualLength) {
      await this.#pauses.take(async () => hasLeft() || delay(length / charactersPerMs));
    }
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
    if (this.#refusals >= patience) {
      this.#refusals = 0; // It has rested.
    }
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
