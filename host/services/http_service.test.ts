/*
 * Runs the HTTP service end to end against real servers on the loopback address. Before each test
 * a local host starts with its `http` service replaced by one that trusts a test authority, and
 * `clients` is built on the connected page's side of it. Test servers pass through `port`, which
 * notes them in `servers` so that the hook after the test can close them. `failure` turns an
 * expected rejection into a value to compare. The server handlers record what arrived, since what
 * must not be sent twice matters here as much as what comes back.
 */
import { once } from 'node:events';
import { createServer, type RequestListener } from 'node:http';
import { createServer as createHttpsServer } from 'node:https';
import { createServer as createTcpServer, type Server, type Socket } from 'node:net';
import { createSecureContext } from 'node:tls';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { hostHttpClients } from '#/platform/http/host_http_client';
import { type HttpClientFactory, HttpFailure, type HttpRequest } from '#/platform/http/http_client';
import { createCertificateAuthority } from '../testing/certificate_authority';
import { type Listening, listening } from '../testing/listening';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { createHttpService } from './http_service';
import { createServiceTable } from './service_table';

const authority = createCertificateAuthority();

let host: LocalHost;
let clients: HttpClientFactory;
const servers: Listening[] = [];
/** Another test can listen at a port that was closed. */
const nowhere = 'http://127.0.0.1:1';

beforeEach(async () => {
  // Giving `ca` replaces the authorities that Node trusts by default, so a certificate passes only
  // when `authority` issued it. That is what makes the one from 'Another authority' fail further
  // down.
  const secureContext = createSecureContext({ ca: authority.certificate });
  // The later key wins: `http` has to stand after the spread, or the table's own service without
  // the test authority would be used.
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    http: createHttpService(environment, { secureContext }),
  }));
  clients = hostHttpClients((await host.connect()).services.http);
});

afterEach(async () => {
  await host.stop();
  // `splice(0)` empties the shared list while handing its servers over, so the next test doesn't
  // close them a second time.
  await Promise.all(servers.splice(0).map((server) => server.close()));
});

async function port(server: Server): Promise<number> {
  const started = await listening(server);
  servers.push(started);
  return started.port;
}

/** The address of a web server that answers so. */
async function web(answer: RequestListener): Promise<string> {
  return `http://127.0.0.1:${await port(createServer(answer))}`;
}

/** The address of a server that does with each connection what it likes. */
/** It must not answer before it was asked: Node drops the connection then. */
async function raw(talk: (socket: Socket) => void): Promise<string> {
  return `http://127.0.0.1:${await port(createTcpServer(talk))}`;
}

/**
 * Gives back the failure of a request that has to fail. The last throw stands outside the `try`;
 * inside, its plain Error would be caught and reported as a wrong type instead of as an unexpected
 * success.
 */
async function failure(request: HttpRequest): Promise<HttpFailure> {
  try {
    await clients().send(request);
  } catch (error) {
    expect(error).toBeInstanceOf(HttpFailure);
    return error as HttpFailure;
  }
  throw new Error('the request succeeded');
}

const post = { method: 'POST', body: '{"pay":1}' };
/** Short where a time-out is waited for, long where a busy machine may be slow. */
const patience = (kind: string, awaited: string) => (kind === awaited ? 150 : 5_000);

test.each(['POST', 'DELETE'])(
  'sends what it is given and brings back the whole answer: %s',
  async (method) => {
    const url = await web(async (request, response) => {
      const chunks = await request.toArray();
      response.setHeader('X-Many', ['a', 'b']);
      response.statusCode = 201;
      // The number has more digits than a JavaScript number can hold, so a body that was parsed
      // and written again would come back changed. The byte order mark at the front is missing
      // from the expected body: decoding drops it.
      response.end(
        `\ufeff{"amount":12345678901234567890,"heard":"${request.method} ${request.url} ${request.headers['content-type']} ${Buffer.concat(chunks)}"}`,
      );
    });
    const client = clients({ baseUrl: `${url}/api/`, headers: { 'Content-Type': 'application/json' } });
    // The path joins the base without a double slash, `/api/` and `/price` giving `/api/price`.
    // The query that is already there stays as written, and `query` is added to it: a space
    // becomes `+` and a null value is left out.
    const response = await client.send({
      method,
      url: '/price?a=%20',
      query: { id: 'x y', none: null, n: 1 },
      body: 'é',
    });
    expect(response).toMatchObject({
      status: 201,
      body: `{"amount":12345678901234567890,"heard":"${method} /api/price?a=%20&id=x+y&n=1 application/json é"}`,
      headers: { 'x-many': 'a, b' },
    });
  },
);

test('a status that is no answer fails with all that came', async () => {
  const url = await web((_request, response) =>
    response.writeHead(429, { 'retry-after': '3' }).end('slow down'),
  );
  const expected = { kind: 'badResponse', status: 429, headers: { 'retry-after': '3' }, body: 'slow down' };
  expect(await failure({ url })).toMatchObject(expected);
  await expect(clients().sendForStream({ url })).rejects.toMatchObject(expected);
  // With a client that accepts any status the same answer is a success, so the failure above comes
  // from the status alone.
  expect(await clients({ acceptStatus: () => true }).send({ url })).toMatchObject({
    status: 429,
    body: 'slow down',
  });
});

// The kinds in `unsent` tell a caller that a payment can be sent again without being made twice. A
// failure after the request went out must therefore not carry one of them.
test('says that nothing went out only when no byte did', async () => {
  const https = async (names: string[], validTo?: Date, by = authority) => {
    const server = createHttpsServer(by.issue(names, validTo), (_request, response) => response.end());
    return `https://127.0.0.1:${await port(server)}`;
  };
  const silent = await raw((socket) => socket.resume());
  const plain = await web((_request, response) => response.end());
  const local = '127.0.0.1';
  // Shows that the helper's certificate is good for the right name, so the `badCertificate` rows
  // below differ from it in one thing each: name, date or authority.
  expect((await clients().send({ ...post, url: await https([local]) })).status).toBe(200);

  // In the rows for a dropped and a silent server the TCP connection does open, but TLS is never
  // agreed. No byte of the request can leave before that, so both count as unsent.
  const unsent = [
    ['connectionError', nowhere],
    ['connectionError', 'http://nobody.invalid'],
    ['connectionError', plain.replace('http:', 'https:')],
    ['connectionError', (await raw((socket) => socket.destroy())).replace('http:', 'https:')],
    ['connectTimeout', silent.replace('http:', 'https:')],
    ['badCertificate', await https(['elsewhere.test'])],
    ['badCertificate', await https([local], new Date(2020, 1))],
    ['badCertificate', await https([local], undefined, createCertificateAuthority('Another authority'))],
  ] as const;
  for (const [kind, url] of unsent) {
    const connectTimeout = patience(kind, 'connectTimeout');
    expect(await failure({ ...post, url, connectTimeout })).toMatchObject({ kind });
  }

  // Here the server can have read the payment before things went wrong. The answer `half` has 4 of
  // the 9 bytes promised: it ends as `other` when the server closes, and as `receiveTimeout` when
  // the connection stays open.
  const doubtful = [
    ['receiveTimeout', silent],
    ['other', await raw((socket) => socket.once('data', () => socket.resetAndDestroy()))],
    ['other', await raw((socket) => socket.once('data', () => socket.end()))],
    ['other', await raw((socket) => socket.once('data', () => socket.end('HTTP/1.1 200 OK\r\nContent-Le')))],
    [
      'other',
      await raw((socket) =>
        socket.once('data', () => socket.end('HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf')),
      ),
    ],
    ['other', await raw((socket) => socket.once('data', () => socket.end('no HTTP')))],
    [
      'receiveTimeout',
      await raw((socket) =>
        socket.once('data', () => socket.write('HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf')),
      ),
    ],
  ] as const;
  for (const [kind, url] of doubtful) {
    const receiveTimeout = patience(kind, 'receiveTimeout');
    expect(await failure({ ...post, url, receiveTimeout })).toMatchObject({ kind });
  }
});

test('a body that the network does not take ends with a time-out for sending', async () => {
  // A paused socket reads nothing, so the buffers between both ends fill up. The 32 MiB are meant
  // to be more than they hold, which leaves one write waiting until its 200 ms are over.
  const url = await raw((socket) => socket.pause());
  const body = new Uint8Array(32 * 1024 * 1024);
  expect(await failure({ method: 'POST', url, body, sendTimeout: 200 })).toMatchObject({
    kind: 'sendTimeout',
  });
});

test('uses a connection again, and never repeats a request on its own', async () => {
  const seen: string[] = [];
  // A set of sockets counts connections and not requests: the first two requests leave one entry.
  const connections = new Set<Socket>();
  const url = await web((request, response) => {
    seen.push(request.url ?? '');
    connections.add(request.socket);
    // The request has been noted in `seen` before its connection breaks. A client that tried again
    // by itself would put a second '/lost' there.
    if (request.url === '/lost') {
      request.socket.destroy();
    } else {
      response.end();
    }
  });
  const client = clients({ baseUrl: url });
  await client.send({ ...post, url: '/1' });
  await client.send({ ...post, url: '/2' });
  expect(connections.size).toBe(1);

  await expect(client.send({ ...post, url: '/lost' })).rejects.toMatchObject({ kind: 'other' });
  await client.send({ ...post, url: '/3' });
  // Closed while it waited: nothing was written to it, so another one serves without anybody noticing.
  const [, second] = connections;
  // A set keeps the order of insertion, so this is the connection opened for '/3' after '/lost'
  // had destroyed the first.
  second?.destroy();
  // Time for the client's side to see the close. A request written before that could end like
  // '/lost'.
  await new Promise((resolve) => setTimeout(resolve, 20));
  await client.send({ ...post, url: '/4' });
  expect(seen).toEqual(['/1', '/2', '/lost', '/3', '/4']);
});

test('follows the redirects of a reader, without its keys, and never repeats a payment', async () => {
  const seen: string[] = [];
  const elsewhere = await web((request, response) => {
    seen.push(
      `elsewhere ${request.method} ${request.headers.authorization ?? request.headers['x-key'] ?? 'no key'}`,
    );
    response.end('there');
  });
  const url = await web((request, response) => {
    seen.push(`${request.method} ${request.url} ${request.headers.authorization}`);
    // The path tells the server what to answer: '/302/here' splits into an empty string, '302' and
    // 'here', which sends the reader to '/200/x'. There 'x' has no entry, so the answer is a plain
    // 200.
    const [, status, target] = request.url?.split('/') ?? [];
    const location =
      { elsewhere, loop: `/${status}/loop`, here: '/200/x', script: 'javascript:x' }[target ?? ''] ?? '';
    response.writeHead(Number(status), { location }).end('here');
  });
  const client = clients({
    baseUrl: url,
    headers: { Authorization: 'key', 'X-Key': 'key' },
    receiveTimeout: 500,
  });

  expect(await client.send({ url: '/302/here' })).toMatchObject({ url: `${url}/200/x`, body: 'here' });
  expect(await client.send({ url: '/307/elsewhere' })).toMatchObject({ url: `${elsewhere}/`, body: 'there' });
  // A 303 asks for the result to be fetched with GET, so following it doesn't repeat the payment.
  // The log shows GET at the other server, and neither key.
  expect(await client.send({ ...post, url: '/303/elsewhere' })).toMatchObject({ body: 'there' });
  expect(seen.splice(0)).toEqual([
    'GET /302/here key',
    'GET /200/x key',
    'GET /307/elsewhere key',
    'elsewhere GET no key',
    'POST /303/elsewhere key',
    'elsewhere GET no key',
  ]);

  // For a POST these four are handed back as failures instead of being followed. Four entries in
  // `seen` mean that each payment went out once.
  for (const status of [301, 302, 307, 308]) {
    await expect(client.send({ ...post, url: `/${status}/here` })).rejects.toMatchObject({
      kind: 'badResponse',
      status,
    });
  }
  expect(seen.splice(0)).toHaveLength(4);
  await expect(client.send({ url: '/302/here', followRedirects: false })).rejects.toMatchObject({
    status: 302,
  });
  await expect(client.send({ url: '/302/script' })).rejects.toMatchObject({ kind: 'other' });
  seen.length = 0;
  await expect(client.send({ url: '/302/loop' })).rejects.toMatchObject({ kind: 'other' });
  // The first request and five redirects; the loop is given up after that.
  expect(seen).toHaveLength(6);
});

test('a payment that was answered with a redirect to a dead address has left', async () => {
  const url = await web((_request, response) => response.writeHead(303, { location: nowhere }).end());
  // Alone, the dead address would give `connectionError`, which says that nothing was sent. The
  // first server already has the payment, so that kind would invite a second one.
  expect(await failure({ ...post, url })).toMatchObject({ kind: 'other' });
});

test('unpacks what came packed', async () => {
  const text = 'a long text '.repeat(50_000);
  const url = await web((request, response) => {
    const packed = gzipSync(text);
    // The length header is taken from the shortened data, so the HTTP answer is complete and only
    // the packed content breaks off.
    const short = request.url === '/broken' ? packed.subarray(0, 500) : packed;
    response.writeHead(200, { 'content-encoding': 'gzip', 'content-length': short.length }).end(short);
  });
  const response = await clients().send({ url });
  expect(response.body).toBe(text);
  // That header counted the packed bytes and would be wrong for the unpacked text.
  expect(response.headers).not.toHaveProperty('content-length');
  // A HEAD answer names gzip but carries no body. Unpacking nothing has to give an empty text and
  // not a failure.
  expect((await clients().send({ url, method: 'HEAD' })).body).toBe('');
  expect(await failure({ url: `${url}/broken` })).toMatchObject({ kind: 'other' });
});

test('a packed answer that would fill the memory is given up', async () => {
  // Zeros pack to a tiny part of their size. Two such pieces in a row are still valid gzip and
  // unpack to 100 MiB, so a limit on the bytes received would not notice them.
  const piece = gzipSync(new Uint8Array(50 * 1024 * 1024));
  const url = await web((_request, response) => {
    response.writeHead(200, { 'content-encoding': 'gzip' }).write(piece);
    response.end(piece);
  });
  expect(await failure({ url })).toMatchObject({
    kind: 'other',
    message: expect.stringContaining('larger than'),
  });
});

test('a request can be cancelled at any moment, and nothing goes on without it', async () => {
  let open = 0;
  // Without `resume` the socket would not read, and the end of the connection could go unnoticed,
  // leaving `open` too high.
  const count = (socket: Socket) => {
    open += 1;
    socket.resume();
    socket.on('close', () => {
      open -= 1;
    });
  };
  const silent = await raw(count);
  const endless = await raw((socket) => {
    count(socket);
    socket.once('data', () => socket.write('HTTP/1.1 200 OK\r\n\r\nhalf'));
  });
  const cancelled = { kind: 'cancelled', message: 'no longer wanted' };
  // Three moments to cancel: while TLS is being agreed, while waiting for an answer, and in the
  // middle of a body, which without a length lasts until the connection closes.
  for (const url of [silent.replace('http:', 'https:'), silent, endless]) {
    const controller = new AbortController();
    const request = failure({ url, signal: controller.signal });
    // Waits until the request has really reached the server; an earlier abort would test only the
    // case of a signal that was aborted beforehand.
    await expect.poll(() => open).toBe(1);
    controller.abort('no longer wanted');
    expect(await request).toMatchObject(cancelled);
    await expect.poll(() => open).toBe(0);
  }
  expect(await failure({ url: silent, signal: AbortSignal.abort('no longer wanted') })).toMatchObject(
    cancelled,
  );

  const client = clients();
  const requests = Promise.allSettled([client.send({ url: silent }), client.sendForStream({ url: silent })]);
  await expect.poll(() => open).toBe(2);
  client.close();
  const closed = { status: 'rejected', reason: { kind: 'cancelled' } };
  expect(await requests).toMatchObject([closed, closed]);
  await expect(client.send({ url: silent })).rejects.toMatchObject({ kind: 'cancelled' });
  await expect.poll(() => open).toBe(0);

  const { body } = await clients().sendForStream({ url: endless });
  // Leaving the loop early cancels the stream, and that alone has to close the connection.
  for await (const chunk of body) {
    expect(new TextDecoder().decode(chunk)).toBe('half');
    break;
  }
  await expect.poll(() => open).toBe(0);

  // Nobody waits for this request, so its rejection is swallowed here. Connecting to the host
  // again then ends the earlier session, and its requests with it.
  void failure({ url: silent }).catch(() => {});
  await expect.poll(() => open).toBe(1);
  await host.connect();
  await expect.poll(() => open).toBe(0);
});

test('a streamed answer keeps pace with its reader', async () => {
  const total = 64;
  let written = 0;
  const url = await web(async (_request, response) => {
    for (; written < total; written += 1) {
      // `write` gives false when the buffer is full. Waiting for `drain` makes `written` stand
      // still as long as nobody reads at the other end.
      if (!response.write(new Uint8Array(1024 * 1024))) {
        await new Promise((resolve) => response.once('drain', resolve));
      }
    }
    response.end();
  });
  // Exactly the size of the answer, 64 MiB: a body that reaches the limit without passing it is
  // still delivered.
  const largestAnswer = total * 1024 * 1024;
  const { body } = await clients({ receiveTimeout: 200, largestAnswer }).sendForStream({ url });
  // Longer than the time-out, which is for the network and not for the reader.
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(written).toBeLessThan(total / 2);
  let size = 0;
  for await (const chunk of body) {
    size += chunk.length;
  }
  expect(size).toBe(total * 1024 * 1024);
});

test('the time-out for an answer begins anew with each chunk', async () => {
  const url = await raw(async (socket) => {
    await once(socket, 'data');
    socket.write('HTTP/1.1 200 OK\r\n\r\n');
    let count = 0;
    // Seven ticks 60 ms apart take 420 ms, more than the limit of 300 ms, yet all of them arrive.
    // Then the server falls silent with the connection open, and the limit runs out.
    const timer = setInterval(() => {
      count += 1;
      socket.write('tick ');
      if (count === 7) {
        clearInterval(timer);
      }
    }, 60);
  });
  const { body } = await clients({ receiveTimeout: 300 }).sendForStream({ url });
  let text = '';
  const reading = (async () => {
    for await (const chunk of body) {
      text += new TextDecoder().decode(chunk);
    }
  })();
  await expect(reading).rejects.toMatchObject({ kind: 'receiveTimeout' });
  expect(text).toBe('tick '.repeat(7));
});

test('no answer goes on without end, however it comes', async () => {
  const dripping = await raw(async (socket) => {
    await once(socket, 'data');
    socket.write('HTTP/1.1 200 OK\r\n\r\n');
    // A byte each 20 ms keeps renewing the 5,000 ms of `receiveTimeout`, so only `wholeTimeout`
    // can end this answer, after 300 ms.
    const timer = setInterval(() => socket.write('.'), 20);
    socket.on('error', () => {}).on('close', () => clearInterval(timer));
  });
  const endless = await web((_request, response) => {
    const piece = new Uint8Array(256 * 1024);
    const write = () => {
      // Writes until the buffer is full and goes on at `drain`. The check for `destroyed` ends the
      // loop once the client has gone.
      while (!response.destroyed && response.write(piece)) {}
    };
    response.on('drain', write);
    write();
  });
  const late = { url: dripping, receiveTimeout: 5_000, wholeTimeout: 300 };
  const large = { url: endless };
  const readAll = async (request: HttpRequest) => {
    for await (const _piece of (await clients().sendForStream(request)).body) {
      // Only its end matters.
    }
  };
  for (const send of [(request: HttpRequest) => clients().send(request), readAll]) {
    await expect(send(late)).rejects.toMatchObject({ kind: 'receiveTimeout' });
    await expect(send(large)).rejects.toMatchObject({ message: expect.stringContaining('larger than') });
  }
});

test('a streamed request arrives piece by piece, and fails when its source does', async () => {
  const heard: number[] = [];
  const url = await web((request, response) => {
    if (request.url === '/refuse') {
      response.writeHead(413, { connection: 'close' }).end('too much');
      return;
    }
    request.on('data', (chunk) => heard.push(chunk.length));
    request.on('end', () => response.end(String(heard.reduce((sum, length) => sum + length, 0))));
  });
  // Counts outside the generator how many pieces were asked for, so that the test can see where
  // sending stopped.
  let given = 0;
  async function* source(count: number) {
    for (given = 0; given < count; given += 1) {
      yield new Uint8Array(100_000);
    }
  }
  expect((await clients().send({ method: 'PUT', url, body: source(50) })).body).toBe('5000000');

  // The server answers without reading the body and closes. Whether the client sees the 413 or the
  // broken connection first is a matter of timing, so both kinds will do.
  expect(await failure({ method: 'PUT', url: `${url}/refuse`, body: source(10_000) })).toMatchObject({
    kind: expect.stringMatching('badResponse|other'),
  });
  expect(given).toBeLessThan(10_000);

  async function* broken() {
    yield new Uint8Array(10);
    throw new RangeError('the file is gone');
  }
  await expect(clients().send({ method: 'PUT', url, body: broken() })).rejects.toThrow('the file is gone');
});
