import type { SocketConnection } from '#/platform/sockets/sockets';
import { type Deferred, deferred } from '#/toolkit/deferred';
import { isJsonObject } from '../../utils/json_object';
import { parseJson } from '../../utils/parse_json';
import { ElectrumConnectionException, ElectrumRpcException } from './electrum_exceptions';
import { readLines } from './read_lines';

export interface ElectrumRequest {
  readonly jsonrpc: '2.0';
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
  readonly #pending = new Map<number, Deferred<unknown>>();
  #error: Error | null = null;

  constructor(
    socket: SocketConnection,
    handshake: ElectrumRequest,
    onNotification: (notification: ElectrumNotification) => void,
  ) {
    this.#socket = socket;
    this.#onNotification = onNotification;
    void this.#read();
    this.handshake = this.answerTo(handshake);
    this.handshake.catch((error) => this.fail(error));
    this.send(handshake);
  }

  get hasFailed(): boolean {
    return this.#error !== null;
  }

  answerTo({ id }: ElectrumRequest): Promise<unknown> {
    if (this.#error) {
      return Promise.reject(this.#error);
    }
    const answer = deferred<unknown>();
    this.#pending.set(id, answer);
    return answer.promise;
  }

  /** One message: a request, or several as a batch. */
  send(message: ElectrumRequest | readonly ElectrumRequest[]): void {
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
    this.#error = error;
    this.#socket.destroy();
    for (const answer of this.#pending.values()) {
      answer.reject(error);
    }
    this.#pending.clear();
  }

  async #read(): Promise<void> {
    try {
      for await (const line of readLines(this.#socket.incoming)) {
        if (!this.#error) {
          this.#onLine(line);
        }
      }
      this.fail(new ElectrumConnectionException('the server closed the connection'));
    } catch (error) {
      this.fail(new ElectrumConnectionException(String(error)));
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
    const { id, method, params, result = null, error = null } = message;
    if (Number.isInteger(id)) {
      const answer = this.#pending.get(id as number);
      this.#pending.delete(id as number);
      if (error === null) {
        answer?.resolve(result);
      } else {
        answer?.reject(ElectrumRpcException.from(error));
      }
    } else if (error !== null) {
      this.fail(ElectrumRpcException.from(error));
    } else if (typeof method === 'string') {
      this.#onNotification({ method, params: Array.isArray(params) ? params : [] });
    }
  }
}
