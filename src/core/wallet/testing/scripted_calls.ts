import { delay } from '#/toolkit/timers';

type Step = () => Promise<void>;

/** Base of fakes whose calls a test records, delays, holds and lets fail. */
export class ScriptedCalls<Name extends string> {
  /** What was called, in order: `expect(wallet.calls).toEqual([['open'], ['startSync']])`. */
  readonly calls: (readonly [name: Name, ...values: unknown[]])[] = [];
  readonly #steps = new Map<Name, Step[]>();
  readonly #delays = new Map<Name, number>();

  /** The next call, or the next so many, rejects with the error. Later calls go well again. */
  failNext(name: Name, error: Error, times = 1): void {
    for (let count = 0; count < times; count++) {
      this.#next(name, () => Promise.reject(error));
    }
  }

  /** The next call waits until the test resolves or rejects what this gives. */
  holdNext(name: Name): PromiseWithResolvers<void> {
    const held = Promise.withResolvers<void>();
    this.#next(name, () => held.promise);
    return held;
  }

  /** Every call takes this long from now on. */
  delayEach(name: Name, delayMs: number): void {
    this.#delays.set(name, delayMs);
  }

  protected async play(name: Name, ...values: readonly unknown[]): Promise<void> {
    this.calls.push([name, ...values]);
    const step = this.#steps.get(name)?.shift();
    const delayMs = this.#delays.get(name);
    if (delayMs !== undefined) {
      await delay(delayMs);
    }
    await step?.();
  }

  #next(name: Name, step: Step): void {
    this.#steps.set(name, [...(this.#steps.get(name) ?? []), step]);
  }
}
