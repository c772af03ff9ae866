import type { Cancel } from './cancel';
import { equalsInFull } from './equality';
import { reportUncaught } from './report_uncaught';

/** Something that says when it changed; what changed is read from the thing itself. */
export interface Listenable {
  addListener(listener: () => void): Cancel;
}

/** A value that can be read at any time and says when it changed. */
export interface ValueListenable<T> extends Listenable {
  readonly value: T;
}

/**
 * Base of services whose fields screens and other services follow. Unlike the listeners of a stream these run
 * before `notifyListeners` returns, so call it when all fields are set. A listener added meanwhile waits for the
 * next change; one cancelled meanwhile isn't called any more.
 */
export class ChangeNotifier implements Listenable {
  readonly #listeners = new Set<{ readonly call: () => void }>();

  addListener(listener: () => void): Cancel {
    const entry = { call: listener };
    this.#listeners.add(entry);
    return () => {
      this.#listeners.delete(entry);
    };
  }

  protected notifyListeners(): void {
    for (const entry of [...this.#listeners]) {
      if (this.#listeners.has(entry)) {
        try {
          entry.call();
        } catch (error) {
          reportUncaught(error);
        }
      }
    }
  }
}

/** Notifies when `value` is set to something that doesn't equal the old value. */
export class ValueNotifier<T> extends ChangeNotifier implements ValueListenable<T> {
  #value: T;

  constructor(value: T) {
    super();
    this.#value = value;
  }

  get value(): T {
    return this.#value;
  }

  set value(value: T) {
    if (!equalsInFull(this.#value, value)) {
      this.#value = value;
      this.notifyListeners();
    }
  }
}
