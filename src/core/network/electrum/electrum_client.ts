import { type SocketConnection, SocketFailure, type Sockets } from '#/platform/sockets/sockets';
import { BroadcastStream, type Stream } from '#/toolkit/stream';
import { withTimeLimit } from '#/toolkit/timers';
import { ElectrumBatches } from './electrum_batches';
import { ElectrumConnection, type ElectrumNotification, type ElectrumRequest } from './electrum_connection';
import type { ElectrumEndpoint } from './electrum_endpoint';
import { ElectrumConnectionException, ElectrumUnreachableException } from './electrum_exceptions';

const clientName = 'rivevir-ovuvor';
const minProtocol = '1.4';

export interface ElectrumClientOptions {
  /** The highest protocol version to offer; without it only the lowest is offered. */
  readonly maxProtocol?: string;
  /** Milliseconds. Default: 10 s. */
  readonly connectTimeout?: number;
  /** Milliseconds. Default: 20 s. */
  readonly requestTimeout?: number;
}

export type ElectrumCall = readonly [method: string, params: readonly unknown[]];

/**
 * Speaks to one Electrum server over one connection at a time: the first request opens it, and the next one after a
 * failure opens another. Subscriptions end with their connection; who made them renews them.
 */
export class ElectrumClient {
  readonly endpoint: ElectrumEndpoint;
  readonly #sockets: Sockets;
  readonly #maxProtocol: string | null;
  readonly #connectTimeout: number;
  readonly #requestTimeout: number;
  readonly #notifications = new BroadcastStream<ElectrumNotification>();
  readonly #batches = new ElectrumBatches<ElectrumCall>((calls) => this.#send(calls));
  #connection: ElectrumConnection | null = null;
  #opening: Promise<ElectrumConnection> | null = null;
  /** Counts on over all connections, so that a late answer never meets another request. */
  #nextId = 0;
  #isClosed = false;

  constructor(
    sockets: Sockets,
    endpoint: ElectrumEndpoint,
    { maxProtocol, connectTimeout = 10_000, requestTimeout = 20_000 }: ElectrumClientOptions = {},
  ) {
    this.#sockets = sockets;
    this.endpoint = endpoint;
    this.#maxProtocol = maxProtocol ?? null;
    this.#connectTimeout = connectTimeout;
    this.#requestTimeout = requestTimeout;
  }

  get notifications(): Stream<ElectrumNotification> {
    return this.#notifications;
  }

  async call(method: string, params: readonly unknown[] = []): Promise<unknown> {
    const [result] = await this.#send([[method, params]]);
    return result;
  }

  /**
   * The results in the order of the calls. One error answer fails the whole batch. Some calls may be sent twice, so they
   * must only ask.
   */
  batch(calls: readonly ElectrumCall[]): Promise<unknown[]> {
    return this.#batches.ask(calls);
  }

  /** Fails what is under way. The client can't be used afterwards. */
  close(): void {
    this.#isClosed = true;
    this.#connection?.fail(closed());
    this.#connection = null;
    this.#notifications.close();
  }

  #request(method: string, params: readonly unknown[]): ElectrumRequest {
    return { jsonrpc: '2.0', id: this.#nextId++, method, params };
  }

  /** Requests go out behind the handshake at once, but no answer counts before that of the handshake. */
  async #send(calls: readonly ElectrumCall[]): Promise<unknown[]> {
    const connection = await this.#connect();
    const requests = calls.map(([method, params]) => this.#request(method, params));
    const [first, ...others] = requests;
    // Not every server knows arrays.
    connection.send(first && others.length === 0 ? first : requests);
    const answers = Promise.all([
      connection.handshake,
      ...requests.map((request) => connection.answerTo(request)),
    ]);
    const [, ...results] = await withTimeLimit(answers, this.#requestTimeout, () => {
      const error = new ElectrumConnectionException(
        `no answer from ${this.endpoint} within ${Math.trunc(this.#requestTimeout)} ms`,
      );
      connection.fail(error);
      throw error;
    });
    return results;
  }

  async #connect(): Promise<ElectrumConnection> {
    if (this.#isClosed) {
      throw closed();
    }
    if (this.#connection && !this.#connection.hasFailed) {
      return this.#connection;
    }
    this.#opening ??= this.#open().finally(() => {
      this.#opening = null;
    });
    return this.#opening;
  }

  async #open(): Promise<ElectrumConnection> {
    const socket = await this.#openSocket();
    if (this.#isClosed) {
      socket.destroy();
      throw closed();
    }
    const offer = this.#maxProtocol === null ? minProtocol : [minProtocol, this.#maxProtocol];
    this.#connection = new ElectrumConnection(
      socket,
      this.#request('server.version', [clientName, offer]),
      (notification) => this.#notifications.emit(notification),
    );
    return this.#connection;
  }

  async #openSocket(): Promise<SocketConnection> {
    const { host, port, tls } = this.endpoint;
    try {
      return await this.#sockets.connect({ host, port, tls, connectTimeout: this.#connectTimeout });
    } catch (error) {
      throw error instanceof SocketFailure ? this.#unreachable(error) : error;
    }
  }

  #unreachable(failure: SocketFailure): ElectrumUnreachableException {
    switch (failure.kind) {
      case 'timeout':
        return new ElectrumUnreachableException(
          `could not reach ${this.endpoint} within ${Math.trunc(this.#connectTimeout)} ms`,
        );
      case 'socket':
        return new ElectrumUnreachableException(`could not reach ${this.endpoint}: ${failure}`);
      default:
        return new ElectrumUnreachableException(`TLS with ${this.endpoint} failed: ${failure}`);
    }
  }
}

function closed(): ElectrumConnectionException {
  return new ElectrumConnectionException('closed');
}
