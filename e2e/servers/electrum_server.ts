import { createServer, type Server, type Socket } from 'node:net';
import { createInterface } from 'node:readline';
import { createServer as createSecureServer } from 'node:tls';
import { writeJson } from '#/core/utils/write_json';
import { answerRpc, type RpcMethods } from './json_rpc';
import { type ChainNode, LocalServer } from './local_server';

/** For Bitcoin and Bitcoin Cash. Its headers are well formed, but nobody mined them. */
export class ElectrumServer extends LocalServer implements ChainNode {
  height = 960_000;
  isOnWrongChain = false;
  protected readonly plainScheme = 'tcp';
  protected readonly secureScheme = 'ssl';
  readonly #clients = new Set<Socket>();

  readonly methods: RpcMethods = {
    'server.version': () => ['Local server', '1.4'],
    'blockchain.headers.subscribe': () => ({ height: this.height, hex: this.header(this.height) }),
    'blockchain.block.header': (params) => this.header(Number([params].flat()[0])),
  };

  /** The 80 bytes of a block header in hexadecimal. */
  header(height: number): string {
    const bytes = Buffer.alloc(80);
    bytes.writeUInt32LE(this.isOnWrongChain ? 2 : 1, 0);
    bytes.writeUInt32LE(1_231_006_505 + height * 600, 68);
    bytes.writeUInt32LE(height, 76);
    return bytes.toString('hex');
  }

  /** Tells every client something that it did not ask for. */
  notify(method: string, params?: readonly unknown[]): void {
    for (const client of this.#clients) {
      client.write(`${writeJson({ jsonrpc: '2.0', method, params })}\n`);
    }
  }

  protected createServer(): Server {
    const listener = (client: Socket) => {
      this.#clients.add(client);
      client.on('error', () => {});
      client.on('close', () => this.#clients.delete(client));
      createInterface(client).on('line', async (line) => {
        // A client that begins a TLS handshake here, for example.
        if (!/^[{[]/.test(line)) {
          client.destroy();
          return;
        }
        const text = await this.reply(writeJson(answerRpc(this.methods, line, this.requests)));
        client.write(`${text}\n`);
      });
    };
    return this.certificate ? createSecureServer(this.certificate, listener) : createServer(listener);
  }
}
