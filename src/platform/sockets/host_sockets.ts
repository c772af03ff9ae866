import { type SocketAddress, type SocketConnection, SocketFailure, type Sockets } from './sockets';
import type { SocketsHost } from './sockets_host';

export class HostSockets implements Sockets {
  readonly #host: SocketsHost;

  constructor(host: SocketsHost) {
    this.#host = host;
  }

  async connect(address: SocketAddress): Promise<SocketConnection> {
    return new HostSocketConnection(this.#host, await this.#host.connect(address));
  }
}

class HostSocketConnection implements SocketConnection {
  readonly incoming: AsyncIterable<Uint8Array> = { [Symbol.asyncIterator]: () => this.#read() };
  readonly #host: SocketsHost;
  readonly #handle: number;
  #destroyed = false;

  constructor(host: SocketsHost, handle: number) {
    this.#host = host;
    this.#handle = handle;
  }

  async write(bytes: Uint8Array): Promise<void> {
    if (this.#destroyed) {
      throw new SocketFailure('socket', 'the connection was dropped');
    }
    await this.#host.write(this.#handle, bytes);
  }

  destroy(): void {
    this.#destroyed = true;
    // A host that can't be reached has dropped the connection as well.
    this.#host.destroy(this.#handle).catch(() => {});
  }

  async *#read(): AsyncGenerator<Uint8Array, void> {
    while (!this.#destroyed) {
      const bytes = await this.#host.read(this.#handle);
      if (bytes === null) {
        return;
      }
      if (!this.#destroyed) {
        yield bytes;
      }
    }
  }
}
