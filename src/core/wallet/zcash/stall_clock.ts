import type { DeviceClock } from '#/platform/clock/device_clock';
import type { Cancel } from '#/toolkit/cancel';
import { startPeriodicTimer } from '#/toolkit/timers';

const checkMs = 20_000;
const stallMs = 120_000;
const switchPauseMs = 180_000;

/** Notices a scan that gets no further, and no more often than nodes can be tried. */
export class StallClock {
  readonly #clock: DeviceClock;
  readonly #onStall: (stalledMs: number) => void;
  #since: number | null = null;
  #lastStall: number | null = null;
  #isAside = false;
  #cancel: Cancel = () => {};

  constructor(clock: DeviceClock, onStall: (stalledMs: number) => void) {
    this.#clock = clock;
    this.#onStall = onStall;
  }

  /** Goes on when it runs already. */
  start(): void {
    if (this.#since === null) {
      this.#since = this.#clock.elapsed();
      this.#cancel = startPeriodicTimer(checkMs, () => this.#check());
    }
  }

  /** Something has moved. */
  restart(): void {
    if (this.#since !== null) {
      this.#since = this.#clock.elapsed();
    }
  }

  stop(): void {
    this.#since = null;
    this.#cancel();
  }

  /** Time that work takes beside the scan doesn't count. */
  async without<T>(work: () => Promise<T>): Promise<T> {
    const begun = this.#clock.elapsed();
    this.#isAside = true;
    try {
      return await work();
    } finally {
      this.#isAside = false;
      if (this.#since !== null) {
        this.#since += this.#clock.elapsed() - begun;
      }
    }
  }

  #check(): void {
    const now = this.#clock.elapsed();
    const stalled = this.#since === null || this.#isAside ? 0 : now - this.#since;
    const isDue = this.#lastStall === null || now - this.#lastStall >= switchPauseMs;
    if (stalled >= stallMs && isDue) {
      this.#lastStall = now;
      this.#onStall(stalled);
    }
  }
}
