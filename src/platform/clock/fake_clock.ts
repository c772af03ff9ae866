import type { DeviceClock } from './device_clock';

/** Clocks that stand still until a test moves them. */
export class FakeClock implements DeviceClock {
  #now: number;
  #elapsed = 0;

  constructor(now: number = Date.UTC(2026, 0, 1)) {
    this.#now = now;
  }

  now(): number {
    return this.#now;
  }

  elapsed(): number {
    return this.#elapsed;
  }

  advance(milliseconds: number): void {
    this.#now += milliseconds;
    this.#elapsed += milliseconds;
  }

  /** What a person does in the system's settings: only the wall clock follows. */
  setWall(now: number): void {
    this.#now = now;
  }
}
