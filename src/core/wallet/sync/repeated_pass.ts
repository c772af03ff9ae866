import type { Cancel } from '#/toolkit/cancel';
import { startPeriodicTimer } from '#/toolkit/timers';

/** Runs a pass of a wallet's sync after each period, also while an earlier one still waits for its answer. */
export class RepeatedPass {
  readonly #periodMs: number;
  readonly #pass: () => void;
  #cancel: Cancel | null = null;

  constructor(periodMs: number, pass: () => void) {
    this.#periodMs = periodMs;
    this.#pass = pass;
  }

  get isRunning(): boolean {
    return this.#cancel !== null;
  }

  start(): void {
    this.#cancel ??= startPeriodicTimer(this.#periodMs, this.#pass);
  }

  stop(): void {
    this.#cancel?.();
    this.#cancel = null;
  }
}
