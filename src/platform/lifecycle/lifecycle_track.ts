import type { Cancel } from '#/toolkit/cancel';
import { reportUncaught } from '#/toolkit/report_uncaught';
import type { AppLifecycle, LifecycleState } from './app_lifecycle';

const order: readonly LifecycleState[] = ['resumed', 'inactive', 'hidden', 'paused', 'detached'];

/** Walks from state to state, one step at a time, and tells every observer each of them. */
export class LifecycleTrack implements AppLifecycle {
  readonly #observers = new Set<(state: LifecycleState) => void>();
  #state: LifecycleState;

  constructor(state: LifecycleState) {
    this.#state = state;
  }

  get state(): LifecycleState {
    return this.#state;
  }

  observe(observer: (state: LifecycleState) => void): Cancel {
    this.#observers.add(observer);
    return () => this.#observers.delete(observer);
  }

  moveTo(target: LifecycleState): void {
    while (this.#state !== target && this.#state !== 'detached') {
      const at = order.indexOf(this.#state);
      const next = order[at + Math.sign(order.indexOf(target) - at)];
      if (!next) {
        throw new Error(`No lifecycle state between ${this.#state} and ${target}`);
      }
      this.#state = next;
      for (const observer of [...this.#observers]) {
        try {
          observer(next);
        } catch (error) {
          // The others, the app lock among them, must still hear of the change.
          reportUncaught(error);
        }
      }
    }
  }
}
