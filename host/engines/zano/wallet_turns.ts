import { Turns } from '#/toolkit/turns';
import { EngineRefusal } from '../engine_refusal';

/** Wallet calls run one after the other, until a reset frees all that wait. */
export class WalletTurns {
  readonly #turns = new Turns();
  #reset = new AbortController();

  /** Aborted by the next reset. */
  get signal(): AbortSignal {
    return this.#reset.signal;
  }

  take<T>(work: (reset: AbortSignal) => Promise<T>): Promise<T> {
    const { signal } = this;
    return this.#turns.take(() => {
      refuseAfter(signal);
      return work(signal);
    });
  }

  /** What is taken after it comes when the work that has begun is done. */
  reset(): void {
    this.#reset.abort();
    this.#reset = new AbortController();
  }
}

export function refuseAfter(reset: AbortSignal): void {
  if (reset.aborted) {
    throw new EngineRefusal('the engine was reset before it came to this call');
  }
}
