/*
 * Runs `ElectrumClient` against practice Electrum servers on this machine, through the sockets
 * service of a local host instead of a fake. Each test gets a fresh host and sockets, while one
 * certificate authority serves them all. The tests read what the client returns or throws and
 * compare it with `server.requests`, the server's own record of what reached it. That record shows
 * whether something was really sent, sent twice or sent over a new connection.
 */
import { createServer } from 'node:net';
import { createSecureContext } from 'node:tls';
import { afterEach, beforeEach, expect, onTestFinished, test } from 'vitest';
import { HostSockets } from '#/platform/sockets/host_sockets';
import type { Sockets } from '#/platform/sockets/sockets';
import { createServiceTable } from '../../../../host/services/service_table';
import { createSocketsService } from '../../../../host/services/sockets_service';
import { createCertificateAuthority } from '../../../../host/testing/certificate_authority';
import { listening } from '../../../../host/testing/listening';
import { type LocalHost, startLocalHost } from '../../../../host/testing/local_host';
import { ElectrumServer } from '../../../../practice/bitcoin/electrum_server';
import { LocalChain } from '../../../../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../../../../practice/servers/start_server';
import { ElectrumClient, type ElectrumClientOptions } from './electrum_client';
import { ElectrumEndpoint } from './electrum_endpoint';
import { ElectrumConnectionException, ElectrumUnreachableException } from './electrum_exceptions';

const authority = createCertificateAuthority();

let host: LocalHost;
let sockets: Sockets;

beforeEach(async () => {
  // In Node a given `ca` replaces the default roots, so a TLS server passes here only with a
  // certificate from `authority`.
  const secureContext = createSecureContext({ ca: authority.certificate });
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    sockets: createSocketsService(environment, { secureContext }),
  }));
  sockets = new HostSockets((await host.connect()).services.sockets);
});

afterEach(() => host.stop());

/**
 * The address carries no scheme, so TLS is read from the server's url. The cast holds as long as
 * the address is "host:port"; for anything else `tryParse` gives null.
 */
function clientOf(server: ElectrumServer, options?: ElectrumClientOptions): ElectrumClient {
  const endpoint = ElectrumEndpoint.tryParse(server.address, server.url.startsWith('ssl:'));
  return new ElectrumClient(sockets, endpoint as ElectrumEndpoint, options);
}

/**
 * Turns a rejection into a value that can be examined. Both handlers belong to one `then`, so the
 * error for an unexpected success is not caught by the second and still fails the test.
 */
async function errorOf(promise: Promise<unknown>): Promise<Error> {
  return promise.then(
    () => Promise.reject(new Error('It succeeded.')),
    (error) => error,
  );
}

test.each([null, authority.issue(['127.0.0.1'])])(
  'reads the chain and hears of news (%#)',
  async (certificate) => {
    const server = await startServer(new ElectrumServer(new LocalChain(), certificate));
    const client = clientOf(server);
    const news = new Promise((resolve) => client.notifications.listen(resolve));
    expect(
      await client.batch([
        ['blockchain.headers.subscribe', []],
        ['blockchain.block.header', [7]],
      ]),
    ).toEqual([{ height: server.height, hex: server.header(server.height) }, server.header(7)]);
    // The batch has been answered by now, so a connection is open for the news to travel over, and
    // the listener has been there since before it.
    server.notify('blockchain.headers.subscribe', [{ height: 1 }]);
    expect(await news).toEqual({ method: 'blockchain.headers.subscribe', params: [{ height: 1 }] });
  },
);

test('says that nothing was sent only when no connection came about', async () => {
  const closed = await startServer(new ElectrumServer());
  // The server ran first only to get an address. Once it has stopped nothing listens there, and
  // the connection is refused.
  await closed.stop();
  const refused = await errorOf(clientOf(closed).call('a'));
  expect(refused).toBeInstanceOf(ElectrumUnreachableException);
  // The text begins with the name of the base class although the object is the narrower one,
  // because the inherited `toString` has that name written out.
  expect(String(refused)).toBe(
    `ElectrumConnectionException: could not reach ${closed.address}: SocketFailure: connect ECONNREFUSED ${closed.address}`,
  );

  // The first certificate comes from the known authority but names another host; the second names
  // the right host but comes from an unknown authority. Either must end the connection before a
  // request goes out.
  for (const certificate of [
    authority.issue(['elsewhere.test']),
    createCertificateAuthority('Another authority').issue(['127.0.0.1']),
  ]) {
    const server = await startServer(new ElectrumServer(new LocalChain(), certificate));
    const untrusted = await errorOf(clientOf(server).call('a'));
    expect(untrusted).toBeInstanceOf(ElectrumUnreachableException);
    expect(untrusted.message).toContain(`TLS with ${server.address} failed: SocketFailure: `);
    expect(server.requests).toEqual([]);
  }

  // This server accepts the connection and discards what it reads, so the TLS handshake never
  // ends. It shows that `connectTimeout` covers the handshake too, not just the TCP connection.
  const mute = await listening(createServer((socket) => socket.resume()));
  onTestFinished(() => mute.close());
  const endpoint = new ElectrumEndpoint({ host: '127.0.0.1', port: mute.port, tls: true });
  const late = await errorOf(new ElectrumClient(sockets, endpoint, { connectTimeout: 100 }).call('a'));
  expect(late).toEqual(new ElectrumUnreachableException(`could not reach ${endpoint} within 100 ms`));
});

test('a server that does not answer loses its connection, and is asked again over another', async () => {
  const server = await startServer(new ElectrumServer());
  const client = clientOf(server, { requestTimeout: 400 });
  server.isSilent = true;
  const errors = await Promise.all([
    errorOf(client.call('server.ping')),
    errorOf(client.call('server.ping')),
  ]);
  // Both calls were waiting on the same connection and fail with it. The error must not be the
  // unreachable kind: the requests had gone out, so they may have been carried out.
  for (const error of errors) {
    expect(error).toEqual(new ElectrumConnectionException(`no answer from ${server.address} within 400 ms`));
    expect(error).not.toBeInstanceOf(ElectrumUnreachableException);
  }
  server.isSilent = false;
  expect(await client.call('blockchain.block.header', [1])).toBe(server.header(1));
  // Each connection opens with one `server.version`. Two of them mean that the two unanswered
  // calls shared a connection and that the third call opened another.
  expect(server.requests.filter((method) => method === 'server.version')).toHaveLength(2);
});

test.each([
  { longestArray: 20 },
  { longestArray: 6 },
  { longestArray: 0 },
  { largestAnswer: 2_000 },
  { largestAnswer: 200 },
])('much is asked at once as far as the server takes it: %o', async (limits) => {
  const server = await startServer(new ElectrumServer());
  Object.assign(server, limits);
  const heights = Array.from({ length: 130 }, (_, height) => height);
  const ask = () => client.batch(heights.map((height) => ['blockchain.block.header', [height]]));
  const client = clientOf(server);
  const headers = heights.map((height) => server.header(height));
  expect(await ask()).toEqual(headers);
  // Emptied so that the count below covers the second round alone; the first may have needed
  // several tries to find the limit.
  server.requests.length = 0;
  expect(await ask()).toEqual(headers);
  // 130 is one request for each header: none was repeated, and no new connection added a
  // `server.version`.
  expect(server.requests).toHaveLength(130); // By now it knows.
});

test('a server that always ends the connection is given up soon', async () => {
  const server = await startServer(new ElectrumServer());
  server.breaks = { method: 'server.ping', when: 'asked' };
  const client = clientOf(server);
  const calls = Array.from({ length: 50 }, () => ['server.ping', []] as const);
  expect(await errorOf(client.batch(calls))).toBeInstanceOf(ElectrumConnectionException);
  // With 50 calls waiting, a client that reconnected for each of them would go far beyond this.
  expect(server.requests.length).toBeLessThan(10);
});

test('a server that comes back is used again', async () => {
  const server = await startServer(new ElectrumServer());
  const client = clientOf(server);
  await client.call('blockchain.headers.subscribe');
  await server.stop();
  const lost = await errorOf(client.call('blockchain.headers.subscribe'));
  expect(lost).toBeInstanceOf(ElectrumConnectionException);
  await server.start();
  // The new height shows that the answer comes from the restarted server and is not one remembered
  // from before.
  server.height += 1;
  expect(await client.call('blockchain.headers.subscribe')).toMatchObject({ height: server.height });
});
