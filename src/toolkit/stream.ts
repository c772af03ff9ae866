import type { Cancel } from './cancel';
import { reportUncaught } from './report_uncaught';

/** The reading side of a broadcast stream. */
export interface Stream<T> {
  /**
   * Gets every value emitted from now on, in order, and the end of the stream (at once when it has ended
   * already). After the cancel neither is called again, not even for values that were on their way.
   */
  listen(onValue: (value: T) => void, onDone?: () => void): Cancel;
}

interface Listener<T> {
  readonly onValue: (value: T) => void;
  readonly onDone: (() => void) | undefined;
}

/**
 * A stream with any number of listeners and no memory. Values arrive in a microtask after their emission, so a
 * listener never runs inside the code that emits, and that code may emit in the middle of a change:
 *
 *     this.#statuses.emit(status);
 *     this.hasSyncedThisSession = true; // what the listeners read is already true
 */
export class BroadcastStream<T> implements Stream<T> {
  readonly #listeners = new Set<Listener<T>>();
  #isClosed = false;

  get isClosed(): boolean {
    return this.#isClosed;
  }

  listen(onValue: (value: T) => void, onDone?: () => void): Cancel {
    const listener: Listener<T> = { onValue, onDone };
    this.#listeners.add(listener);
    if (this.#isClosed) {
      this.#end([listener]);
    }
    return () => {
      this.#listeners.delete(listener);
    };
  }

  /** Does nothing once the stream is closed. */
  emit(value: T): void {
    if (!this.#isClosed) {
      this.#call([...this.#listeners], (listener) => listener.onValue(value));
    }
  }

  close(): void {
    if (!this.#isClosed) {
      this.#isClosed = true;
      this.#end([...this.#listeners]);
    }
  }

  #end(listeners: readonly Listener<T>[]): void {
    this.#call(listeners, (listener) => {
      this.#listeners.delete(listener);
      listener.onDone?.();
    });
  }

  #call(listeners: readonly Listener<T>[], call: (listener: Listener<T>) => void): void {
    queueMicrotask(() => {
      for (const listener of listeners) {
        if (this.#listeners.has(listener)) {
          try {
            call(listener);
          } catch (error) {
            reportUncaught(error);
          }
        }
      }
    });
  }
}
