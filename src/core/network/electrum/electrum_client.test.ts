/*
 * Plays the server's side of the protocol over fake sockets and checks what the client writes and
 * how its promises settle. A test starts requests without awaiting them, waits until they are
 * written, and then feeds in raw lines or breaks the connection. The request ids in the expected
 * texts follow from one counter per client, which the handshake uses first. So in a new client 0
 * is the handshake and the first request is 1.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { type FakeConnection, FakeSockets } from '#/platform/sockets/fake_sockets';
import { ElectrumClient, type ElectrumClientOptions } from './electrum_client';
import { ElectrumEndpoint } from './electrum_endpoint';
import { ElectrumConnectionException } from './electrum_exceptions';

const endpoint = new ElectrumEndpoint({ host: 'electrum.test', port: 50002, tls: true });
/**
 * Answers id 0, so it fits the first connection of a client only.
 */
const greeted = '{"jsonrpc":"2.0","id":0,"result":["Server","1.4"]}\n';

/** A client whose server says only what the test lets it say. */
function clientAndServer(options?: ElectrumClientOptions) {
  const sockets = new FakeSockets();
  const client = new ElectrumClient(sockets, endpoint, options);
  // Two messages are the handshake and the first request behind it, so a test has to start a
  // request before it awaits this.
  const connection = async (index = 0): Promise<FakeConnection> => {
    await expect.poll(() => sockets.connections[index]?.written.length).toBe(2);
    return sockets.connections[index] as FakeConnection;
  };
  return { client, sockets, connection };
}

/**
 * Turns a rejection into a value. It is attached at once, so a promise that fails before the test
 * awaits it is not reported as unhandled.
 */
function outcomeOf(promise: Promise<unknown>): Promise<unknown> {
  return promise.catch((error) => error);
}

test('a request follows the handshake at once, and its answer counts only after that of the handshake', async () => {
  const { client, connection } = clientAndServer({ maxProtocol: '1.5' });
  let result: unknown = 'none yet';
  const call = client.call('blockchain.block.header', [5]).then((value) => {
    result = value;
  });
  const server = await connection();
  expect(server.written).toEqual([
    '{"jsonrpc":"2.0","id":0,"method":"server.version","params":["rivevir-ovuvor",["1.4","1.5"]]}\n',
    '{"jsonrpc":"2.0","id":1,"method":"blockchain.block.header","params":[5]}\n',
  ]);
  // The answer to request 1 arrives before the one to the handshake and has to be kept until that
  // is there.
  server.receive('{"id":1,"result":"00"}\n');
  await wait(20);
  expect(result).toBe('none yet');
  server.receive(greeted);
  await call;
  expect(result).toBe('00');
});

test('requests share one connection, and a batch is answered in its own order', async () => {
  const { client, sockets, connection } = clientAndServer();
  // Without calls nothing is sent, and since a connection is only made for sending, no socket is
  // opened either.
  expect(await client.batch([])).toEqual([]);
  expect(sockets.connections).toEqual([]);

  const batch = client.batch([
    ['a', []],
    ['b', ['é']],
  ]);
  const server = await connection();
  // Started after the batch, so it gets id 3. It is written as a bare object, because a single
  // request is never wrapped in an array.
  const call = client.call('c');
  await expect
    .poll(() => server.written.slice(1))
    .toEqual([
      '[{"jsonrpc":"2.0","id":1,"method":"a","params":[]},{"jsonrpc":"2.0","id":2,"method":"b","params":["é"]}]\n',
      '{"jsonrpc":"2.0","id":3,"method":"c","params":[]}\n',
    ]);
  // Byte by byte, so that every character of several bytes is cut.
  const answers = `${greeted}{"id":3}\r\n\r\n[{"id":2,"result":"€😀"},{"id":9,"result":0},{"id":1,"result":12345678901234567890}]\n`;
  // The answers also come in another order than the calls, with an empty line and an unknown id 9
  // between them, which are passed over. The integer beyond the safe range comes back as a
  // `bigint`, and the missing result of id 3 as null.
  for (const byte of new TextEncoder().encode(answers)) {
    server.receive(Uint8Array.of(byte));
  }
  expect(await batch).toEqual([12345678901234567890n, '€😀']);
  expect(await call).toBeNull();
});

test.each([
  ['{"code":-32600,"message":"bad request"}', 'ElectrumRpcException(-32600): bad request'],
  ['{"message":"no code"}', 'ElectrumRpcException: no code'],
  ['"a bare text"', 'ElectrumRpcException: a bare text'],
  ['{"code":12345678901234567890}', 'ElectrumRpcException: {"code":"12345678901234567890"}'],
])('an error answer of %s fails its own request only', async (error, text) => {
  const { client, connection } = clientAndServer();
  const refused = outcomeOf(client.call('refused'));
  const server = await connection();
  const served = client.call('served');
  // The second answer carries `"error":null`, which counts as no error, so its result is taken.
  server.receive(`${greeted}{"id":1,"error":${error},"result":null}\n{"id":2,"error":null,"result":true}\n`);
  expect(String(await refused)).toBe(text);
  expect(await served).toBe(true);
});

test.each<[string, (server: FakeConnection) => void, string]>([
  ['closes', (server) => server.close(), 'ElectrumConnectionException: the server closed the connection'],
  [
    'sends something else',
    (server) => server.receive(`${greeted}<html>\n`),
    'ElectrumConnectionException: the server sent something other than JSON',
  ],
  [
    'sends bytes that are no text',
    (server) => server.receive(Uint8Array.of(0x22, 0xff, 0x22, 0x0a)),
    'ElectrumConnectionException: TypeError: ',
  ],
  [
    'never ends its line',
    (server) => {
      // Five pieces of 16 MiB make 80 MiB of spaces without a line end, which passes the limit of
      // 64 MiB on the way.
      const piece = new Uint8Array(16 * 1024 * 1024).fill(0x20);
      for (let pieces = 0; pieces < 5; pieces += 1) {
        server.receive(piece);
      }
    },
    'ElectrumConnectionException: RangeError: a line is longer than 64 MiB',
  ],
  [
    'refuses the handshake',
    (server) => server.receive('{"id":0,"error":{"code":1,"message":"unsupported protocol"}}\n'),
    'ElectrumRpcException(1): unsupported protocol',
  ],
  [
    'sends an error for no request',
    (server) => server.receive(`${greeted}{"id":null,"error":"busy"}\n`),
    'ElectrumRpcException: busy',
  ],
])('a server that %s fails every request, and the next one begins anew', async (_what, misbehave, text) => {
  const { client, sockets, connection } = clientAndServer();
  const calls = [client.call('a'), client.call('b')].map(outcomeOf);
  // The handshake and both requests have to be written first, so that both are waiting when the
  // server misbehaves.
  await expect.poll(() => sockets.connections[0]?.written.length).toBe(3);
  misbehave(sockets.connections[0] as FakeConnection);
  for (const outcome of await Promise.all(calls)) {
    // Only a part is compared, because the wording of a `TypeError` belongs to the runtime.
    expect(String(outcome)).toContain(text);
  }
  expect(sockets.connections[0]?.isOpen).toBe(false);

  const again = client.call('c');
  const server = await connection(1);
  // Ids 0 to 2 went to the first connection, so the new handshake is 3 and the request behind it
  // 4.
  expect(server.written[0]).toContain('"id":3,"method":"server.version"');
  // The content of the handshake's answer is not looked at: an empty array will do, as long as it
  // is no error.
  server.receive('{"id":3,"result":[]}\n{"id":4,"result":"well"}\n');
  expect(await again).toBe('well');
});

test('what the server says by itself reaches the listeners', async () => {
  const { client, connection } = clientAndServer();
  const heard: unknown[] = [];
  client.notifications.listen((notification) => heard.push(notification));
  const call = client.call('a');
  const server = await connection();
  // Sent before the handshake is answered, as notifications don't wait for it. Missing params
  // become an empty list; an object without a method and the bare 7 are ignored.
  server.receive(
    '{"method":"blockchain.headers.subscribe"}\n{"method":"x","params":[1]}\n{"params":[]}\n7\n',
  );
  server.receive(`${greeted}{"id":1,"result":1}\n`);
  await call;
  expect(heard).toEqual([
    { method: 'blockchain.headers.subscribe', params: [] },
    { method: 'x', params: [1] },
  ]);
});

test('closing fails what is under way, also a connection that is being made', async () => {
  const { client, sockets, connection } = clientAndServer();
  let hasEnded = false;
  client.notifications.listen(
    () => {},
    () => {
      hasEnded = true;
    },
  );
  const asked = outcomeOf(client.call('a'));
  await connection();
  client.close();
  expect(await asked).toEqual(new ElectrumConnectionException('closed'));
  expect(await outcomeOf(client.call('b'))).toEqual(new ElectrumConnectionException('closed'));
  expect(hasEnded).toBe(true);

  const other = new ElectrumClient(sockets, endpoint);
  const early = outcomeOf(other.call('a'));
  // The socket is still being opened here. The client notices the closing once it has the socket,
  // and destroys it, which is why the second connection below is closed as well.
  other.close();
  expect(await early).toEqual(new ElectrumConnectionException('closed'));
  // Two connections in all: the request "b" after the closing was refused before it reached the
  // sockets.
  expect(sockets.connections.map(({ isOpen }) => isOpen)).toEqual([false, false]);
});
