/*
 * Matches the lines that come in on one socket to the requests that went out, by their ids. The
 * constructor starts the reading, registers the handshake and sends it; afterwards the owner calls
 * `send` and `answerTo` for each request. Each line is parsed and split into messages, which
 * settle a waiting answer, go to the notification callback or fail the connection. All failures
 * meet in `fail`, which keeps the first error in `#error`; from then on nothing is sent or
 * handled, and a new connection is needed.
 */
import { type SocketConnection, SocketFailure } from '#/platform/sockets/sockets';
import { PendingAnswers } from '#/toolkit/pending_answers';
import { isJsonObject } from '../../utils/json_object';
import { parseJson } from '../../utils/parse_json';
import {
  ElectrumConnectionException,
  ElectrumCutOffException,
  ElectrumRpcException,
  ElectrumSessionException,
} from './electrum_exceptions';
import { readLines } from './read_lines';

export interface ElectrumRequest {
  readonly jsonrpc: '2.0';
  /**
   * Answers are matched by this number alone, so no two requests that wait on one connection may
   * share it.
   */
  readonly id: number;
  readonly method: string;
  readonly params: readonly unknown[];
}

/** What the server says without being asked. */
export interface ElectrumNotification {
  readonly method: string;
  readonly params: readonly unknown[];
}

/** One socket, from its first message to its first failure. */
export class ElectrumConnection {
  /** Settles with the server's answer to the version handshake. */
  readonly handshake: Promise<unknown>;
  readonly #socket: SocketConnection;
  readonly #onNotification: (notification: ElectrumNotification) => void;
  readonly #answers = new PendingAnswers();
  #error: Error | null = null;

  constructor(
    socket: SocketConnection,
    handshake: ElectrumRequest,
    onNotification: (notification: ElectrumNotification) => void,
  ) {
    this.#socket = socket;
    this.#onNotification = onNotification;
    // Runs only up to its first wait before the constructor goes on, so the handshake is
    // registered before a line can be handled.
    void this.#read();
    this.handshake = this.answerTo(handshake);
    // A refused handshake ends the whole connection. This handler also keeps the rejection from
    // being reported as unhandled when nobody awaits `handshake`.
    this.handshake.catch((error) => this.fail(error));
    this.send(handshake);
  }

  get hasFailed(): boolean {
    return this.#error !== null;
  }

  answerTo({ id }: ElectrumRequest): Promise<unknown> {
    // After a failure the waiting answers have already been rejected and no line is handled any
    // more, so a newly registered one would never settle.
    return this.#error ? Promise.reject(this.#error) : this.#answers.to(id);
  }

  /** One message: a request, or several as a batch. */
  send(message: ElectrumRequest | readonly ElectrumRequest[]): void {
    // Dropped without an error after a failure; the caller learns of it from `answerTo`.
    if (!this.#error) {
      const line = new TextEncoder().encode(`${JSON.stringify(message)}\n`);
      // Why a connection broke is told by its reading side, after the server's last words.
      this.#socket.write(line).catch(() => {});
    }
  }

  /** Only the first failure counts. */
  fail(error: Error): void {
    if (this.#error) {
      return;
    }
    // Set before the socket is destroyed, so that whatever the reading side reports because of
    // that comes too late to replace the real reason.
    this.#error = error;
    this.#socket.destroy();
    this.#answers.rejectAll(() => error);
  }

  async #read(): Promise<void> {
    try {
      for await (const line of readLines(this.#socket.incoming)) {
        // Lines that were already received can still come out of the loop after a failure and are
        // passed over.
        if (!this.#error) {
          this.#onLine(line);
        }
      }
      // Also reached after `fail` has destroyed the socket, and then without effect.
      this.fail(new ElectrumCutOffException('the server closed the connection'));
    } catch (error) {
      // A broken socket counts as cut off, which lets a batch try again with shorter arrays.
      // Unreadable text or an overlong line does not.
      const Kind = error instanceof SocketFailure ? ElectrumCutOffException : ElectrumConnectionException;
      this.fail(new Kind(String(error)));
    }
  }

  #onLine(line: string): void {
    if (line.trim() === '') {
      return;
    }
    let content: unknown;
    try {
      content = parseJson(line);
    } catch {
      this.fail(new ElectrumConnectionException('the server sent something other than JSON'));
      return;
    }
    for (const message of Array.isArray(content) ? content : [content]) {
      this.#onMessage(message);
    }
  }

  #onMessage(message: unknown): void {
    if (!isJsonObject(message)) {
      return;
    }
    // The defaults treat a missing field like null, so an answer with neither a result nor an
    // error resolves to null.
    const { id, method, params, result = null, error = null } = message;
    if (Number.isInteger(id)) {
      if (error === null) {
        this.#answers.resolve(id as number, result);
      } else {
        this.#answers.reject(id as number, ElectrumRpcException.from(error));
      }
    } else if (error !== null) {
      // Without an id nobody can tell which request the error belongs to, so all that wait fail
      // with it.
      this.fail(ElectrumSessionException.from(error));
    } else if (typeof method === 'string') {
      this.#onNotification({ method, params: Array.isArray(params) ? params : [] });
    }
  }
}
