import type { DeviceClock } from '#/platform/clock/device_clock';
import type { SharedNotesOutcome } from './shared_notes_api';

const firstWaitMs = 15_000;
const longestWaitMs = 120_000;

/** When the server may be asked again after it failed: each time in a row later. */
export class ServerPatience {
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  #failures = 0;
  #waitsUntil = Number.NEGATIVE_INFINITY;
  #isUnavailable = false;

  constructor(clock: Pick<DeviceClock, 'elapsed'>) {
    this.#clock = clock;
  }

  get mayAsk(): boolean {
    return !this.#isUnavailable && this.#clock.elapsed() >= this.#waitsUntil;
  }

  heed(outcome: SharedNotesOutcome): void {
    if (outcome === 'ok') {
      this.#failures = 0;
      this.#waitsUntil = Number.NEGATIVE_INFINITY;
    } else if (outcome === 'unavailable') {
      this.#isUnavailable = true;
    } else if (outcome === 'rateLimited' || outcome === 'transient' || outcome === 'bucketFull') {
      this.#waitsUntil = this.#clock.elapsed() + Math.min(firstWaitMs * 2 ** this.#failures, longestWaitMs);
      this.#failures += 1;
    }
  }

  /** A server that keeps no notes isn't asked before this. */
  retryUnavailable(): void {
    this.#isUnavailable = false;
  }
}
