import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { request } from 'node:http';
import { connect, createServer, type Server, type Socket } from 'node:net';
import { networkInterfaces, tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { WebSocket } from 'ws';
import {
  bridgePath,
  bridgeProtocol,
  createHostLink,
  openedElsewhereCode,
  secretProtocolPrefix,
} from '#/platform/bridge_protocol';
import { longestMessage, WireCodec } from '#/platform/wire/wire_codec';
import { type Host, startHost } from '../start_host';
import { windowCookie, windowPath } from './host_server';
import { openPageFiles } from './page_files';

let folder: string;
const log: string[] = [];

beforeEach(async () => {
  log.length = 0;
  folder = await mkdtemp(join(tmpdir(), 'wallet-server-'));
  await mkdir(join(folder, 'page'));
  await writeFile(join(folder, 'page/index.html'), 'the page');
  await writeFile(join(folder, 'page/a b.js'), 'a script');
  await writeFile(join(folder, 'private.txt'), 'private');
  return () => rm(folder, { recursive: true });
});

async function start(port: number | null = null): Promise<Host> {
  const host = await startHost({
    projectFolder: folder,
    settings: { dataFolder: join(folder, 'data'), port },
    cloud: null,
    page: await openPageFiles(join(folder, 'page')),
    controls: { on: () => {} },
    log: { info: () => {}, warn: (text) => log.push(text) },
  });
  onTestFinished(() => host.stop());
  return host;
}

interface Attempt {
  readonly secret?: string;
  readonly headers?: Readonly<Record<string, string>>;
}

/** Opens the bridge as the app's page does, apart from what the attempt changes. */
function openSocket({ origin, address }: Host, { secret, headers }: Attempt = {}): WebSocket {
  const offered = secretProtocolPrefix + (secret ?? new URL(address).hash.slice(1));
  const socket = new WebSocket(origin.replace('http', 'ws') + bridgePath, [bridgeProtocol, offered], {
    headers: { origin, ...headers },
  });
  socket.on('error', () => {});
  onTestFinished(() => socket.terminate());
  return socket;
}

async function openPage(host: Host) {
  const socket = openSocket(host);
  const closed = new Promise<number>((resolve) => socket.once('close', resolve));
  await new Promise((resolve, reject) => {
    socket.once('open', resolve);
    socket.once('close', () => reject(new Error('refused')));
  });
  const { services } = createHostLink({
    send: (bytes) => socket.send(bytes),
    onMessage: (listener) => socket.on('message', (data) => listener(data as Buffer)),
  });
  return { socket, closed, services, works: async () => (await services.packageInfo.read()).appName !== '' };
}

/** Asks with the path as it stands, which a browser would tidy up first. */
function ask(host: Host, path: string, headers = {}): Promise<{ status?: number; body: string }> {
  const { port } = new URL(host.origin);
  return new Promise((resolve, reject) => {
    request({ port, path, headers: { host: `localhost:${port}`, ...headers } }, async (response) => {
      const pieces = await response.toArray();
      resolve({ status: response.statusCode, body: Buffer.concat(pieces).toString() });
    })
      .once('error', reject)
      .end();
  });
}

test('the page is served, and nothing that lies beside it', async () => {
  const host = await start();
  expect(await ask(host, '/')).toEqual({ status: 200, body: 'the page' });
  expect(await ask(host, '/a%20b.js?v=1')).toEqual({ status: 200, body: 'a script' });
  const outside = [
    '/../private.txt',
    '/..%2fprivate.txt',
    '/%2e%2e/private.txt',
    '/%252e%252e%252fprivate.txt',
    '/..\\private.txt',
    `/${join(folder, 'private.txt')}`,
    '/%',
  ];
  for (const path of outside) {
    expect(await ask(host, path), path).toEqual({ status: 404, body: '' });
  }
});

test('a page of another origin, or one that reached the host by another name, gets nothing', async () => {
  const host = await start();
  const { port } = new URL(host.origin);
  const page = await openPage(host);
  const attempts: Array<Record<string, string>> = [
    { host: `wallet.example:${port}` },
    { host: 'localhost' },
    { origin: 'https://wallet.example' },
    { origin: `http://localhost:${Number(port) - 1}` },
    { origin: 'null' },
  ];
  for (const headers of attempts) {
    expect(await ask(host, '/', headers), JSON.stringify(headers)).toEqual({ status: 403, body: '' });
    await expect(refusal(openSocket(host, { headers })), JSON.stringify(headers)).resolves.toBe(403);
  }
  expect(await page.works()).toBe(true);
});

test('the bridge opens only with the secret of this start', async () => {
  const earlier = await start();
  await earlier.stop();
  const host = await start();
  expect(host.origin).toBe(earlier.origin);

  const page = await openPage(host);
  for (const secret of ['', 'x', new URL(earlier.address).hash.slice(1)]) {
    await expect(refusal(openSocket(host, { secret })), secret).resolves.toBe(403);
  }
  expect(await page.works()).toBe(true);
});

test('a new window waits until it has the secret as a cookie, and that alone lets it in', async () => {
  const host = await start();
  const statusWith = async (secret: string) =>
    (await ask(host, windowPath, { cookie: `other=1; ${windowCookie}=${secret}` })).status;
  expect([await statusWith('x'), await statusWith(host.secret)]).toEqual([200, 302]);
  const enter = (secret: string) =>
    openSocket(host, { secret: '', headers: { cookie: `${windowCookie}=${secret}` } });
  await expect(refusal(enter('x'))).resolves.toBe(403);
  await new Promise((resolve) => enter(host.secret).once('open', resolve));
});

test('a message that is too long or makes no sense ends its own connection only, and is never quoted', async () => {
  const host = await start();
  const emptyMaps = Buffer.alloc(20_000_000, 0x80);
  emptyMaps.writeUInt32BE(emptyMaps.length - 5, 1);
  emptyMaps[0] = 0xdd;
  const cutOff = Buffer.concat([new WireCodec().encode(['a secret']), Buffer.from([1])]);
  for (const message of [Buffer.alloc(longestMessage + 1), Buffer.from([0xc1]), emptyMaps, cutOff]) {
    const page = await openPage(host);
    page.socket.send(message);
    await page.closed;
  }
  expect(await (await openPage(host)).works()).toBe(true);
  // Refused before they were unpacked.
  expect(log.join()).toContain('malformed message (RangeError)');
  expect(log.join()).not.toContain('secret');
});

test('a page that reads no answer is cut before these fill the memory', async () => {
  const host = await start();
  const { socket, services, closed } = await openPage(host);
  await services.files.writeBytes('/temporary/large', new Uint8Array(30_000_000));
  socket.pause();
  for (let call = 0; call < 200; call += 1) {
    void services.files.readBytes('/temporary/large');
  }
  await expect.poll(() => host.hasPage, { timeout: 10_000 }).toBe(false);
  socket.resume();
  await closed;
});

test.each([
  ['ask for nothing', () => 'GET / HTTP/1.1\r\n'],
  ['asked once', (port: string) => `GET / HTTP/1.1\r\nhost: localhost:${port}\r\n\r\n`],
  ['were refused', () => 'GET / HTTP/1.1\r\nhost: wallet.example\r\n\r\n'],
])('a flood of connections that %s is cut, and the page still comes through', async (_, request) => {
  const host = await start();
  const { port } = new URL(host.origin);
  const page = await openPage(host);
  let open = 0;
  const flood = Array.from({ length: 400 }, () => {
    const socket: Socket = connect({ port: Number(port), host: '127.0.0.1' });
    socket.on('error', () => {});
    socket.once('connect', () => {
      open += 1;
      socket.write(request(port));
    });
    socket.resume();
    socket.once('close', () => {
      open -= 1;
    });
    return socket;
  });
  onTestFinished(() => {
    for (const socket of flood) {
      socket.destroy();
    }
  });
  await wait(100);
  await expect.poll(() => open).toBeLessThan(100);
  expect(await page.works()).toBe(true);
  expect(await (await openPage(host)).works()).toBe(true);
});

test('the page that came last has the host, and the one before it is told', async () => {
  const host = await start();
  const first = await openPage(host);
  const second = await openPage(host);
  expect(await first.closed).toBe(openedElsewhereCode);
  expect(await second.works()).toBe(true);
});

const hasSecondAddress = Object.values(networkInterfaces())
  .flat()
  .some((own) => own?.address === '::1');

test.skipIf(!hasSecondAddress)(
  'a port on which another program answers one of the two addresses is not used',
  async () => {
    const earlier = await start();
    await earlier.stop();
    const port = Number(new URL(earlier.origin).port);
    const other: Server = createServer();
    await new Promise<void>((resolve) => other.listen(port, '::1', resolve));
    onTestFinished(() => void other.close());

    await expect(start(port)).rejects.toThrow(`Port ${port} can not be used`);
    expect((await start()).origin).not.toBe(earlier.origin);
  },
);

function refusal(socket: WebSocket): Promise<number | undefined> {
  return new Promise((resolve, reject) => {
    socket.once('unexpected-response', (_request, response) => resolve(response.statusCode));
    socket.once('open', () => reject(new Error('It was let in.')));
  });
}
