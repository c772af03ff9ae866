import { once } from 'node:events';
import { createServer, type Server } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import { createServer as createTcpServer } from 'node:net';
import { createSecureContext } from 'node:tls';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type WebSocket, WebSocketServer } from 'ws';
import { HostWebSockets } from '#/platform/web_sockets/host_web_sockets';
import type { WebSocketConnection, WebSockets } from '#/platform/web_sockets/web_sockets';
import { createCertificateAuthority } from '../testing/certificate_authority';
import { type Listening, listening } from '../testing/listening';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { createServiceTable } from './service_table';
import { createWebSocketsService } from './web_sockets_service';

const authority = createCertificateAuthority();
const servers: Listening[] = [];
let host: LocalHost;
let webSockets: WebSockets;

beforeEach(async () => {
  const secureContext = createSecureContext({ ca: authority.certificate });
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    webSockets: createWebSocketsService(environment, { secureContext }),
  }));
  webSockets = new HostWebSockets((await host.connect()).services.webSockets);
});

afterEach(async () => {
  await host.stop();
  await Promise.all(servers.splice(0).map((server) => server.close()));
});

async function serve(
  onConnection: (socket: WebSocket) => void,
  { server = createServer(), autoPong = true }: { server?: Server; autoPong?: boolean } = {},
): Promise<number> {
  new WebSocketServer({ server, autoPong }).on('connection', onConnection);
  const started = await listening(server);
  servers.push(started);
  return started.port;
}

function connect(url: string, times: { openTimeout?: number; pingInterval?: number } = {}) {
  return webSockets.connect({ url, openTimeout: 2_000, pingInterval: 30_000, ...times });
}

async function readAll(connection: WebSocketConnection): Promise<string[]> {
  const texts: string[] = [];
  for await (const text of connection.incoming) {
    texts.push(text);
  }
  return texts;
}

test.each(['ws', 'wss'])(
  'carries texts both ways in order over %s, from the first word to the last',
  async (scheme) => {
    const greet = (socket: WebSocket) => {
      socket.send('welcome');
      socket.send(Buffer.from([1, 2]));
      socket.on('message', (data) => {
        socket.send(`heard ${data}`);
        if (String(data) === '999') {
          socket.close(1001);
        }
      });
    };
    const tlsOptions = authority.issue(['localhost']);
    const port = await serve(greet, {
      server: scheme === 'wss' ? createSecureServer(tlsOptions) : createServer(),
    });
    const connection = await connect(`${scheme}://localhost:${port}/path?api-key=1`);
    const numbers = Array.from({ length: 1000 }, (_, index) => `${index}`);
    for (const number of numbers) {
      void connection.send(number);
    }
    expect(await readAll(connection)).toEqual(['welcome', ...numbers.map((number) => `heard ${number}`)]);
    await expect(connection.send('too late')).rejects.toMatchObject({ kind: 'socket' });
  },
);

test('tells why no connection came about, without the address', async () => {
  const deaf = await listening(createTcpServer((socket) => socket.resume()));
  const refusing = await listening(
    createServer((_, response) => response.writeHead(403).end()).on('upgrade', (_, socket) =>
      socket.end('HTTP/1.1 403 Forbidden\r\n\r\n'),
    ),
  );
  const stranger = createSecureServer(createCertificateAuthority('Another authority').issue(['127.0.0.1']));
  servers.push(deaf, refusing);
  const cases = [
    [`ws://127.0.0.1:${deaf.port}`, 'timeout'],
    [`ws://127.0.0.1:${refusing.port}`, 'socket'],
    [`wss://127.0.0.1:${await serve(() => {}, { server: stranger })}`, 'certificate'],
    ['ws://nowhere.invalid', 'socket'],
    ['ws:// ', 'socket'],
  ];
  for (const [url, kind] of cases) {
    const failure = await connect(`${url}/?api-key=secret`, { openTimeout: 200 }).catch((error) => error);
    expect(failure).toMatchObject({ name: 'SocketFailure', kind });
    expect(JSON.stringify({ ...failure, message: failure.message })).not.toContain('secret');
  }
});

test.each([
  { name: 'that breaks', autoPong: true, break: (socket: WebSocket) => socket.terminate() },
  { name: 'whose other side is gone without a word', autoPong: false, break: () => {} },
])('a connection $name fails its reader', async ({ autoPong, ...side }) => {
  const port = await serve((socket) => socket.on('message', () => side.break(socket)), { autoPong });
  const connection = await connect(`ws://127.0.0.1:${port}`, { pingInterval: autoPong ? 30_000 : 50 });
  await connection.send('hello');
  await expect(readAll(connection)).rejects.toMatchObject({ name: 'SocketFailure', kind: 'socket' });
});

test('a quiet connection lives as long as its pings are answered', async () => {
  let pings = 0;
  const port = await serve((socket) =>
    socket.on('ping', () => {
      pings += 1;
      if (pings === 5) {
        socket.send('still here');
        socket.close();
      }
    }),
  );
  const connection = await connect(`ws://127.0.0.1:${port}`, { pingInterval: 50 });
  expect(await readAll(connection)).toEqual(['still here']);
});

test('closing waits for the end and ends the reader, whether the other side agrees or not', async () => {
  for (const agrees of [true, false]) {
    let side: WebSocket | null = null;
    const port = await serve((socket) => {
      side = socket;
      if (!agrees) {
        socket.pause();
      }
    });
    const connection = await connect(`ws://127.0.0.1:${port}`);
    await expect.poll(() => side).not.toBeNull();
    const reading = readAll(connection);
    await connection.close();
    expect(await reading).toEqual([]);
    await connection.close();
  }
});

test('a page that goes away leaves no connection behind', async () => {
  const ends: Promise<unknown>[] = [];
  const port = await serve((socket) => ends.push(once(socket, 'close')));
  await connect(`ws://127.0.0.1:${port}`);
  await expect.poll(() => ends.length).toBe(1);
  await host.connect();
  await Promise.all(ends);
});
