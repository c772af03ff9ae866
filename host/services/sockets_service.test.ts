import { once } from 'node:events';
import { createServer, type Server, type Socket } from 'node:net';
import { createSecureContext, createServer as createTlsServer } from 'node:tls';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { HostSockets } from '#/platform/sockets/host_sockets';
import { type SocketConnection, SocketFailure, type Sockets } from '#/platform/sockets/sockets';
import { createCertificateAuthority } from '../testing/certificate_authority';
import { type Listening, listening } from '../testing/listening';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { createServiceTable } from './service_table';
import { createSocketsService } from './sockets_service';

const authority = createCertificateAuthority();
const tlsOptions = authority.issue(['localhost', '127.0.0.1']);

let host: LocalHost;
let sockets: Sockets;
const servers: Listening[] = [];

beforeEach(async () => {
  const secureContext = createSecureContext({ ca: authority.certificate });
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    sockets: createSocketsService(environment, { secureContext }),
  }));
  sockets = new HostSockets((await host.connect()).services.sockets);
});

afterEach(async () => {
  await host.stop();
  await Promise.all(servers.splice(0).map((server) => server.close()));
});

async function serve(server: Server): Promise<number> {
  const started = await listening(server);
  servers.push(started);
  return started.port;
}

async function readAll(connection: SocketConnection): Promise<Buffer> {
  const chunks: Uint8Array[] = [];
  for await (const chunk of connection.incoming) {
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

function failureOf(promise: Promise<unknown>): Promise<unknown> {
  return promise.then(
    () => null,
    (error) => error,
  );
}

test.each([
  { tls: false, host: '127.0.0.1' },
  { tls: true, host: 'localhost' },
  { tls: true, host: '127.0.0.1' },
])('carries bytes both ways in order: %o', async (address) => {
  // Answers everything and closes when it has heard the last byte.
  const sent = Buffer.alloc(3_000_000, 'the quick brown fox ');
  const echo = (socket: Socket) => {
    let heard = 0;
    socket.on('data', (chunk) => {
      heard += chunk.length;
      socket.write(chunk);
      if (heard === sent.length) {
        socket.end();
      }
    });
  };
  const port = await serve(address.tls ? createTlsServer(tlsOptions, echo) : createServer(echo));
  const connection = await sockets.connect({ ...address, port, connectTimeout: 2_000 });
  const received = readAll(connection);
  for (let start = 0; start < sent.length; start += 250_000) {
    void connection.write(sent.subarray(start, start + 250_000));
  }
  expect(sent.equals(await received)).toBe(true);
});

test('a reader that pauses holds the sender back and misses nothing', async () => {
  const total = 64;
  let written = 0;
  const port = await serve(
    createServer(async (socket) => {
      for (; written < total; written += 1) {
        if (!socket.write(Buffer.alloc(1024 * 1024, written))) {
          await once(socket, 'drain');
        }
      }
      socket.end();
    }),
  );
  const connection = await sockets.connect({ host: '127.0.0.1', port, tls: false });
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(written).toBeLessThan(total / 2);
  expect((await readAll(connection)).length).toBe(total * 1024 * 1024);
});

test('tells why no connection came about', async () => {
  const tls = (certificate: { key: string; cert: string }) => serve(createTlsServer(certificate));
  const cases = [
    [{ tls: false, port: 1 }, 'socket', 'ECONNREFUSED'],
    [
      { tls: true, port: await tls(authority.issue(['elsewhere.test'])) },
      'certificate',
      'ERR_TLS_CERT_ALTNAME_INVALID',
    ],
    [
      { tls: true, port: await tls(authority.issue(['127.0.0.1'], new Date(2020, 1))) },
      'certificate',
      'CERT_HAS_EXPIRED',
    ],
    [
      { tls: true, port: await tls(createCertificateAuthority('Another authority').issue(['127.0.0.1'])) },
      'certificate',
      'UNABLE_TO_VERIFY_LEAF_SIGNATURE',
    ],
    [
      { tls: true, port: await serve(createServer((socket) => socket.end('not TLS'))) },
      'tls',
      'ERR_SSL_WRONG_VERSION_NUMBER',
    ],
    [{ tls: true, port: await serve(createServer((socket) => socket.destroy())) }, 'tls', 'ECONNRESET'],
  ] as const;
  for (const [address, kind, code] of cases) {
    const failure = await failureOf(sockets.connect({ host: '127.0.0.1', ...address }));
    expect(failure).toBeInstanceOf(SocketFailure);
    expect(failure).toMatchObject({ kind, code });
  }
});

test('a handshake that takes too long ends with the connection', async () => {
  const server = createServer((socket) => socket.resume());
  const port = await serve(server);
  const ended = once(server, 'connection').then(([socket]) => once(socket, 'close'));
  const failure = await failureOf(
    sockets.connect({ host: '127.0.0.1', port, tls: true, connectTimeout: 100 }),
  );
  expect(failure).toMatchObject({ kind: 'timeout' });
  await ended;
});

test('the last words of a side that closes arrive, and the reading ends', async () => {
  const port = await serve(createServer({ allowHalfOpen: true }, (socket) => socket.end('last words')));
  const connection = await sockets.connect({ host: '127.0.0.1', port, tls: false });
  expect(String(await readAll(connection))).toBe('last words');
  expect(await failureOf(connection.write(Buffer.from('too late')))).toMatchObject({ kind: 'socket' });
});

test('a reset connection fails the reader', async () => {
  const port = await serve(createServer((socket) => socket.once('data', () => socket.resetAndDestroy())));
  const connection = await sockets.connect({ host: '127.0.0.1', port, tls: false });
  const reading = failureOf(readAll(connection));
  await connection.write(Buffer.from('hello'));
  expect(await reading).toMatchObject({ kind: 'socket', code: 'ECONNRESET' });
});

test('dropping a connection ends the reader without an error', async () => {
  const server = createServer((socket) => socket.resume());
  const port = await serve(server);
  const ended = once(server, 'connection').then(([socket]) => once(socket, 'close'));
  const connection = await sockets.connect({ host: '127.0.0.1', port, tls: false });
  const reading = readAll(connection);
  connection.destroy();
  expect((await reading).length).toBe(0);
  expect(await failureOf(connection.write(Buffer.from('x')))).toMatchObject({ kind: 'socket' });
  await ended;
});

test('a page that goes away leaves no connection behind, not even one that was being made', async () => {
  const server = createServer((socket) => socket.resume());
  const port = await serve(server);
  let open = 0;
  server.on('connection', (socket: Socket) => {
    open += 1;
    socket.on('close', () => {
      open -= 1;
    });
  });
  await sockets.connect({ host: '127.0.0.1', port, tls: false });
  void sockets.connect({ host: '127.0.0.1', port, tls: true });
  await expect.poll(() => open).toBe(2);
  await host.connect();
  await expect.poll(() => open).toBe(0);
});
