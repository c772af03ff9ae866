import type { WebSocketAddress, WebSocketConnection, WebSockets } from './web_sockets';
import type { WebSocketsHost } from './web_sockets_host';

export class HostWebSockets implements WebSockets {
  readonly #host: WebSocketsHost;

  constructor(host: WebSocketsHost) {
    this.#host = host;
  }

  async connect(address: WebSocketAddress): Promise<WebSocketConnection> {
    const host = this.#host;
    const handle = await host.connect(address);
    return {
      incoming: { [Symbol.asyncIterator]: () => textsOf(host, handle) },
      send: (text) => host.send(handle, text),
      // A host that can't be reached has dropped the connection as well.
      close: () => host.close(handle).catch(() => {}),
    };
  }
}

async function* textsOf(host: WebSocketsHost, handle: number): AsyncGenerator<string, void> {
  for (let text = await host.read(handle); text !== null; text = await host.read(handle)) {
    yield text;
  }
}
