import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';

/** One limit that runs at a time: starting it again begins anew. A time of null never runs out. */
export class TimeLimit {
  #cancel: Cancel | null = null;

  start(milliseconds: number | null, onExceeded: () => void): void {
    this.stop();
    if (milliseconds !== null) {
      this.#cancel = startTimer(milliseconds, onExceeded);
    }
  }

  stop(): void {
    this.#cancel?.();
    this.#cancel = null;
  }
}
