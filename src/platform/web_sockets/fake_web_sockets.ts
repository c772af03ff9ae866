import { SocketFailure } from '../sockets/sockets';
import type { WebSocketAddress, WebSocketConnection, WebSockets } from './web_sockets';

/** A connection whose other side is played by the test. */
export class FakeWebSocketConnection implements WebSocketConnection {
  readonly incoming: AsyncIterable<string>;
  /** What the app sent, one entry a frame. */
  readonly sent: string[] = [];
  #controller: ReadableStreamDefaultController<string> | null = null;

  constructor(readonly address: WebSocketAddress) {
    this.incoming = new ReadableStream<string>({
      start: (controller) => {
        this.#controller = controller;
      },
      // A reader that leaves early does not end the connection.
    }).values({ preventCancel: true });
  }

  get isOpen(): boolean {
    return this.#controller !== null;
  }

  async send(text: string): Promise<void> {
    if (!this.#controller) {
      throw new SocketFailure('socket', 'the connection is closed');
    }
    this.sent.push(text);
  }

  async close(): Promise<void> {
    this.end();
  }

  /** The other side says something. */
  receive(text: string): void {
    this.#controller?.enqueue(text);
  }

  /** The other side closes. */
  end(): void {
    this.#controller?.close();
    this.#controller = null;
  }

  fail(failure = new SocketFailure('socket', 'the connection broke')): void {
    this.#controller?.error(failure);
    this.#controller = null;
  }
}

export class FakeWebSockets implements WebSockets {
  readonly connections: FakeWebSocketConnection[] = [];
  readonly #accept: (address: WebSocketAddress) => void | Promise<void>;

  /** `accept` throws a `SocketFailure` for a server that can't be reached. */
  constructor(accept: (address: WebSocketAddress) => void | Promise<void> = () => {}) {
    this.#accept = accept;
  }

  async connect(address: WebSocketAddress): Promise<WebSocketConnection> {
    await this.#accept(address);
    const connection = new FakeWebSocketConnection(address);
    this.connections.push(connection);
    return connection;
  }
}
