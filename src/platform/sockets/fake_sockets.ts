import { type SocketAddress, type SocketConnection, SocketFailure, type Sockets } from './sockets';

/** A connection whose other side is played by the test. */
export class FakeConnection implements SocketConnection {
  readonly incoming: AsyncIterable<Uint8Array>;
  /** What the app wrote, one entry a call. */
  readonly written: string[] = [];
  /** Set it to answer what the app writes. */
  onWrite: (text: string) => void = () => {};
  #controller: ReadableStreamDefaultController<Uint8Array> | null = null;

  constructor(readonly address: SocketAddress) {
    this.incoming = new ReadableStream<Uint8Array>({
      start: (controller) => {
        this.#controller = controller;
      },
      // A reader that leaves early does not end the connection.
    }).values({ preventCancel: true });
  }

  get isOpen(): boolean {
    return this.#controller !== null;
  }

  async write(bytes: Uint8Array): Promise<void> {
    if (!this.#controller) {
      throw new SocketFailure('socket', 'the connection is closed');
    }
    const text = new TextDecoder().decode(bytes);
    this.written.push(text);
    this.onWrite(text);
  }

  destroy(): void {
    this.close();
  }

  /** The other side says something. */
  receive(data: string | Uint8Array): void {
    this.#controller?.enqueue(typeof data === 'string' ? new TextEncoder().encode(data) : data);
  }

  /** The other side closes. */
  close(): void {
    this.#controller?.close();
    this.#controller = null;
  }

  fail(failure: SocketFailure): void {
    this.#controller?.error(failure);
    this.#controller = null;
  }
}

export class FakeSockets implements Sockets {
  readonly connections: FakeConnection[] = [];
  readonly #accept: (connection: FakeConnection) => void | Promise<void>;

  /** `accept` throws a `SocketFailure` for a server that can't be reached. */
  constructor(accept: (connection: FakeConnection) => void | Promise<void> = () => {}) {
    this.#accept = accept;
  }

  async connect(address: SocketAddress): Promise<SocketConnection> {
    const connection = new FakeConnection(address);
    await this.#accept(connection);
    this.connections.push(connection);
    return connection;
  }
}
