import { withTimeLimit } from '#/toolkit/timers';
import { AppLogger } from '../../utils/logger';

/** Calls under way, such as those of one wallet inside the engine. Also those that nobody waits for any more. */
export class RunningCalls {
  readonly #calls = new Set<Promise<unknown>>();

  get count(): number {
    return this.#calls.size;
  }

  track<T>(call: Promise<T>): Promise<T> {
    const remove = () => void this.#calls.delete(ended);
    const ended: Promise<void> = call.then(remove, remove);
    this.#calls.add(ended);
    return call;
  }

  /** Resolves when none runs, those included that start meanwhile. */
  async allEnded(): Promise<void> {
    while (this.count > 0) {
      await Promise.all(this.#calls);
    }
  }

  /** Whether all that run now have ended in time. */
  async quiesce(limitMs: number, label: string): Promise<boolean> {
    if (this.count === 0) {
      return true;
    }
    AppLogger.i(`${label} waiting for ${this.count} in-flight native call(s) to finish.`);
    const ended = Promise.all(this.#calls).then(() => true);
    return withTimeLimit(ended, limitMs, () => false);
  }
}
