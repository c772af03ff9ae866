import { Readable } from 'node:stream';
import type { Dispatcher } from 'undici';
import { HttpFailure } from '#/platform/http/http_client';
import { TimeLimit } from '../network/time_limit';

export interface WireRequest {
  readonly method: string;
  readonly url: URL;
  readonly headers: Readonly<Record<string, string>>;
  /** Bytes go out at once; pieces may each take `sendTimeout` to get onto the network. */
  readonly body: Uint8Array | AsyncIterable<Uint8Array> | null;
  readonly sendTimeout: number | null;
  readonly receiveTimeout: number | null;
}

export interface WireResponse {
  readonly status: number;
  readonly headers: Readonly<Record<string, string | string[] | undefined>>;
  /** Ends with an `HttpFailure` when the answer breaks off. Destroying it early ends the connection. */
  readonly body: Readable;
}

export interface ExchangeEvents {
  answered(response: WireResponse): void;
  /** Instead of `answered`. The kind is "connectionError" only when nothing was written. */
  failed(failure: HttpFailure): void;
  /** The connection is free for another request. */
  completed(): void;
}

const readAhead = 256 * 1024;

/** One request over one connection, as the HTTP client reports it. `endConnection` must end it with the reason. */
export class HttpExchange implements Dispatcher.DispatchHandler {
  readonly #request: WireRequest;
  readonly #events: ExchangeEvents;
  readonly #endConnection: (reason: Error) => void;
  readonly #sending = new TimeLimit();
  readonly #receiving = new TimeLimit();
  readonly #response: Readable;
  #state: 'waiting' | 'written' | 'answered' | 'complete' = 'waiting';
  #resume: (() => void) | null = null;

  constructor(request: WireRequest, events: ExchangeEvents, endConnection: (reason: Error) => void) {
    this.#request = request;
    this.#events = events;
    this.#endConnection = endConnection;
    this.#response = new Readable({
      highWaterMark: readAhead,
      read: () => this.#resume?.(),
      destroy: (error, done) => {
        if (this.#state !== 'complete') {
          endConnection(error ?? new HttpFailure('cancelled', 'the answer was not read to its end'));
        }
        done(error);
      },
    });
    // An answer may break off while nobody reads it; the next read tells.
    this.#response.on('error', () => {});
  }

  get requestBody(): Uint8Array | Readable | null {
    const { body } = this.#request;
    return isPieces(body) ? Readable.from(this.#paced(body)) : body;
  }

  abort(reason: Error): void {
    if (this.#state === 'complete') {
      this.#response.destroy(reason);
    } else {
      this.#endConnection(reason);
    }
  }

  onRequestStart(): void {
    this.#state = 'written';
    if (!isPieces(this.#request.body)) {
      this.#awaitBytes('answer');
    }
  }

  onResponseStart(_: Dispatcher.DispatchController, status: number, headers: WireResponse['headers']): void {
    // Statuses below 200 only announce the answer.
    if (status >= 200) {
      this.#state = 'answered';
      this.#awaitBytes('further bytes');
      this.#events.answered({ status, headers, body: this.#response });
    }
  }

  onResponseData(controller: Dispatcher.DispatchController, chunk: Buffer): void {
    if (this.#response.push(chunk)) {
      this.#awaitBytes('further bytes');
      return;
    }
    // The reader's own pause costs the server no time.
    this.#receiving.stop();
    controller.pause();
    this.#resume = () => {
      this.#resume = null;
      this.#awaitBytes('further bytes');
      controller.resume();
    };
  }

  onResponseEnd(): void {
    this.#state = 'complete';
    this.#stopTimers();
    this.#response.push(null);
    this.#events.completed();
  }

  onResponseError(_: Dispatcher.DispatchController, error: Error): void {
    this.#stopTimers();
    const failure = error instanceof HttpFailure ? error : failureOf(error, this.#state !== 'waiting');
    if (this.#state === 'answered') {
      this.#response.destroy(failure);
    } else {
      this.#events.failed(failure);
    }
  }

  /** The client asks for a piece when the network has taken the one before. */
  async *#paced(pieces: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
    const { sendTimeout } = this.#request;
    for await (const piece of pieces) {
      this.#sending.start(sendTimeout, () =>
        this.#endConnection(new HttpFailure('sendTimeout', `no bytes sent within ${sendTimeout} ms`)),
      );
      yield piece;
      this.#sending.stop();
    }
    if (this.#state === 'written') {
      this.#awaitBytes('answer');
    }
  }

  #awaitBytes(what: string): void {
    const { receiveTimeout } = this.#request;
    this.#receiving.start(receiveTimeout, () =>
      this.#endConnection(new HttpFailure('receiveTimeout', `no ${what} within ${receiveTimeout} ms`)),
    );
  }

  #stopTimers(): void {
    this.#sending.stop();
    this.#receiving.stop();
  }
}

function isPieces(body: WireRequest['body']): body is AsyncIterable<Uint8Array> {
  return body !== null && Symbol.asyncIterator in body;
}

/** What is wrong with the request itself doesn't get better by sending it again. */
function failureOf(error: Error, written: boolean): HttpFailure {
  const { code } = error as NodeJS.ErrnoException;
  const ownFault = code?.startsWith('UND_ERR_') && code !== 'UND_ERR_SOCKET';
  return new HttpFailure(written || ownFault ? 'other' : 'connectionError', error.message);
}
