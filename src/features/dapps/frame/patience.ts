import type { DeviceClock } from '#/platform/clock/device_clock';

const mostRefusals = 3;
const restMs = 30_000;

/** What a person has for the sheets of one tab. */
export class Patience {
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  #refusals = 0;
  #lastRefusal = 0;
  /** Since the last refusal. */
  #isTouched = false;

  constructor(clock: Pick<DeviceClock, 'elapsed'>) {
    this.#clock = clock;
  }

  /** The last sheets were all refused, or went by themselves. For a while only a touch on the page brings a further one. */
  get isOver(): boolean {
    return this.#refusals >= mostRefusals && !this.#isTouched && !this.#hasRested;
  }

  get #hasRested(): boolean {
    return this.#clock.elapsed() - this.#lastRefusal >= restMs;
  }

  noteTouch(): void {
    this.#isTouched = true;
  }

  noteAnswer(isYes: boolean): void {
    this.#refusals = isYes ? 0 : (this.#hasRested ? 0 : this.#refusals) + 1;
    this.#lastRefusal = this.#clock.elapsed();
    this.#isTouched = false;
  }
}
