import type { DeviceClock } from '#/platform/clock/device_clock';

/** What the sync has seen since the wallet was bound to its node, or the polls began. */
export class NodeObservations {
  readonly #clock: DeviceClock;
  /** As the last sample said; 1 when connected. */
  daemonConnected = 0;
  daemonHeight = 0;
  /** Null while not read. */
  walletHeight: number | null = null;
  isSynchronized = false;
  failedPolls = 0;
  unhealthySamples = 0;
  syncedReadings = 0;
  #healthyAt: number;
  #progressAt: number;
  #noProbeBefore = Number.NEGATIVE_INFINITY;

  constructor(clock: DeviceClock) {
    this.#clock = clock;
    this.#healthyAt = clock.elapsed();
    this.#progressAt = clock.elapsed();
  }

  get unhealthyMs(): number {
    return this.#clock.elapsed() - this.#healthyAt;
  }

  get withoutProgressMs(): number {
    return this.#clock.elapsed() - this.#progressAt;
  }

  get mayProbe(): boolean {
    return this.#clock.elapsed() >= this.#noProbeBefore;
  }

  /** The daemon has shown that it is well. */
  noteHealthy(): void {
    this.#healthyAt = this.#clock.elapsed();
    this.#noProbeBefore = Number.NEGATIVE_INFINITY;
  }

  /** The scan got on, which it only does with a daemon that is well. */
  noteProgress(): void {
    this.noteHealthy();
    this.#progressAt = this.#clock.elapsed();
  }

  delayProbe(delayMs: number): void {
    this.#noProbeBefore = this.#clock.elapsed() + delayMs;
  }
}
