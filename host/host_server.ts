import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import { WebSocketServer } from 'ws';
import { bridgeProtocol, secretProtocolPrefix } from '#/platform/bridge_protocol';
import type { HostLog, HostServiceTable } from './host_service';
import { connectPage } from './page_connection';

const contentTypes: Readonly<Record<string, string>> = {
  '.css': 'text/css',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
  '.woff2': 'font/woff2',
};

export interface HostServer {
  readonly origin: string;
  close(): Promise<void>;
}

export async function startHostServer(options: {
  readonly pageFolder: string;
  readonly port: number;
  readonly secret: string;
  readonly services: HostServiceTable;
  readonly log: HostLog;
}): Promise<HostServer> {
  const server = createServer(async (request, response) => {
    const path = normalize(new URL(request.url ?? '/', 'http://localhost').pathname);
    const file = join(options.pageFolder, path === '/' ? 'index.html' : path);
    try {
      const bytes = await readFile(file);
      response.writeHead(200, { 'content-type': contentTypes[extname(file)] ?? 'application/octet-stream' });
      response.end(bytes);
    } catch {
      response.writeHead(404).end();
    }
  });
  const sockets = new WebSocketServer({
    server,
    path: '/bridge',
    handleProtocols: () => bridgeProtocol,
    verifyClient: ({ req }: { req: import('node:http').IncomingMessage }) =>
      (req.headers['sec-websocket-protocol'] ?? '').includes(secretProtocolPrefix + options.secret),
  });
  sockets.on('connection', (socket) => {
    const page = connectPage(
      options.services,
      {
        send: (bytes) => socket.send(bytes),
        onMessage: (listener) => socket.on('message', (data) => listener(data as Buffer)),
      },
      options.log,
    );
    socket.on('close', () => void page.end());
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port, '127.0.0.1', resolve);
  });
  return {
    origin: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      for (const socket of sockets.clients) {
        socket.terminate();
      }
      await new Promise((resolve) => server.close(resolve));
    },
  };
}
