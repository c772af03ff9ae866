import type { Cancel } from '#/toolkit/cancel';
import type { Connectivity, ConnectivityKind } from './connectivity';

export class FakeConnectivity implements Connectivity {
  readonly #listeners = new Set<{
    readonly listener: (kinds: ConnectivityKind[]) => void;
    readonly onError?: (error: unknown) => void;
  }>();
  #kinds: ConnectivityKind[] = ['wifi'];
  /** Thrown by `check`, as by a device that can't tell. */
  failure: Error | null = null;

  async check(): Promise<ConnectivityKind[]> {
    if (this.failure) {
      throw this.failure;
    }
    return this.#kinds;
  }

  onChange(listener: (kinds: ConnectivityKind[]) => void, onError?: (error: unknown) => void): Cancel {
    const entry = { listener, onError };
    this.#listeners.add(entry);
    queueMicrotask(() => {
      if (this.#listeners.has(entry)) {
        listener(this.#kinds);
      }
    });
    return () => this.#listeners.delete(entry);
  }

  change(...kinds: ConnectivityKind[]): void {
    this.#kinds = kinds;
    for (const { listener } of [...this.#listeners]) {
      listener(kinds);
    }
  }

  failStream(error: unknown): void {
    for (const { onError } of [...this.#listeners]) {
      onError?.(error);
    }
  }
}
