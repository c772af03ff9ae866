/**
 * Measures the phases of a slow operation, from its construction on:
 *
 *     const timer = new PhaseTimer();
 *     await readKeychain();
 *     timer.lap('keychain');
 *     AppLogger.i(`perf.unlock ${timer.summary()}`); // perf.unlock total=812ms keychain=3ms
 */
export class PhaseTimer {
  readonly #now: () => number;
  readonly #start: number;
  readonly #laps: string[] = [];
  #lastLap: number;

  constructor(now: () => number = () => performance.now()) {
    this.#now = now;
    this.#start = now();
    this.#lastLap = this.#start;
  }

  /** Whole milliseconds since the start. */
  get totalMs(): number {
    return Math.trunc(this.#now() - this.#start);
  }

  /** Ends a phase and gives its whole milliseconds. */
  lap(name: string): number {
    const now = this.#now();
    const ms = Math.trunc(now - this.#lastLap);
    this.#lastLap = now;
    this.#laps.push(`${name}=${ms}ms`);
    return ms;
  }

  summary(): string {
    return [`total=${this.totalMs}ms`, ...this.#laps].join(' ');
  }
}
