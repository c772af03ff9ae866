import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { HttpFailure } from './http_client';
import type { HttpHost } from './http_host';

let lastId = 0;

/** One request under way at the host, until `end`. The signal stops it, and the end of its time. */
export class HttpCall {
  readonly id = ++lastId;
  readonly #host: HttpHost;
  readonly #signal: AbortSignal;
  readonly #cancelLimit: Cancel;
  #stopped: Error | null = null;

  constructor(host: HttpHost, signal: AbortSignal, limitMs: number) {
    this.#host = host;
    this.#signal = signal;
    if (signal.aborted) {
      throw cancelled(signal);
    }
    signal.addEventListener('abort', this.#onAbort);
    this.#cancelLimit = startTimer(limitMs, () =>
      this.#stop(new HttpFailure('receiveTimeout', `no whole answer within ${limitMs} ms`)),
    );
  }

  /** What the host answers. A call that was stopped fails with the reason, even when the answer came first. */
  async result<T>(answer: Promise<T>): Promise<T> {
    try {
      const value = await answer;
      if (!this.#stopped) {
        return value;
      }
    } catch (error) {
      // Whatever else went wrong, a host that was lost included: the request may have left.
      const failure = error instanceof HttpFailure ? error : new HttpFailure('other', String(error));
      throw this.#stopped ?? failure;
    }
    throw this.#stopped;
  }

  /** Sends the pieces of the request's body, each when the host has taken the one before. */
  async sendBody(pieces: AsyncIterable<Uint8Array>): Promise<void> {
    try {
      for await (const piece of pieces) {
        if (!(await this.#host.write(this.id, piece))) {
          return;
        }
      }
      await this.#host.write(this.id, null);
    } catch (error) {
      this.#stop(error as Error);
    }
  }

  /** The body of a streamed answer. Leaving the loop early ends the request. */
  async *chunks(): AsyncGenerator<Uint8Array, void> {
    try {
      for (;;) {
        const bytes = await this.result(this.#host.read(this.id));
        if (bytes === null) {
          return;
        }
        yield bytes;
      }
    } finally {
      this.end();
    }
  }

  /** The host drops what is left of the request. */
  end(): void {
    this.#signal.removeEventListener('abort', this.#onAbort);
    this.#cancelLimit();
    this.#cancel();
  }

  readonly #onAbort = () => this.#stop(cancelled(this.#signal));

  #stop(reason: Error): void {
    this.#stopped ??= reason;
    this.#cancel();
  }

  #cancel(): void {
    // A host that can't be reached has dropped the request as well.
    this.#host.cancel(this.id).catch(() => {});
  }
}

function cancelled({ reason }: AbortSignal): HttpFailure {
  return new HttpFailure('cancelled', reason instanceof Error ? reason.message : String(reason));
}
