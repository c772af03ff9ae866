import type { Socket } from 'node:net';
import type { Client, Dispatcher } from 'undici';
import { HttpExchange, type WireRequest, type WireResponse } from './http_exchange';

/**
 * How long a connection waits for its next request: when the server says nothing, and at most. Short, because
 * what is sent while the server closes the connection is lost in doubt.
 */
export const idleTime = { usual: 4_000, longest: 15_000 };

/**
 * One socket with the client that speaks HTTP over it, one request at a time. The client never gets a second
 * socket, so that it can't repeat a request on its own.
 */
export class HttpConnection {
  readonly #client: Client;
  readonly #socket: Socket;

  constructor(UndiciClient: typeof Client, origin: string, socket: Socket) {
    this.#socket = socket;
    let unused: Socket | null = socket;
    this.#client = new UndiciClient(origin, {
      connect(_options, callback) {
        const own = unused;
        unused = null;
        queueMicrotask(() =>
          own ? callback(null, own) : callback(new Error('the connection has ended'), null),
        );
      },
      // The time limits are kept here, because the client's own are off by up to a second.
      headersTimeout: 0,
      bodyTimeout: 0,
      keepAliveTimeout: idleTime.usual,
      keepAliveMaxTimeout: idleTime.longest,
    });
  }

  destroy(reason: Error): void {
    void this.#client.destroy(reason);
    // The client has it only from its first request on.
    this.#socket.destroy();
  }

  /** Resolves at the response head; `onFree` follows at its end. See `ExchangeEvents.failed` for the failures. */
  async send(request: WireRequest, signal: AbortSignal, onFree: () => void): Promise<WireResponse> {
    if (signal.aborted) {
      this.destroy(signal.reason);
      throw signal.reason;
    }
    return new Promise((resolve, reject) => {
      const exchange = new HttpExchange(
        request,
        { answered: resolve, failed: reject, completed: onFree },
        (reason) => this.destroy(reason),
      );
      signal.addEventListener('abort', () => exchange.abort(signal.reason));
      this.#client.dispatch(
        {
          method: request.method as Dispatcher.HttpMethod,
          path: request.url.pathname + request.url.search,
          headers: request.headers,
          body: exchange.requestBody,
        },
        exchange,
      );
    });
  }
}
