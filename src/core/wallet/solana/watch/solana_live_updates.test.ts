/*
 * Runs the live updates together with the real WebSocket watch over fake sockets and a fake clock.
 * Each test starts them through one helper, lets time pass in steps, and checks which connections
 * exist and what was sent or told. The helper also changes the addresses or the node while the
 * updates run, and can make the fake server refuse a connection.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SocketFailure } from '#/platform/sockets/sockets';
import { FakeWebSockets } from '#/platform/web_sockets/fake_web_sockets';
import { parseJson } from '../../../utils/parse_json';
import { SolanaWebSocketWatch, webSocketUrlFor } from './solana_account_watch';
import { SolanaLiveUpdates } from './solana_live_updates';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const notification = '{"jsonrpc":"2.0","method":"accountNotification","params":{}}';

function startUpdates(accept?: () => void) {
  const sockets = new FakeWebSockets(accept);
  const onChange = vi.fn();
  let addresses = ['a', 'b'];
  let nodeUrl = 'https://first.test';
  const updates = new SolanaLiveUpdates({
    connect: SolanaWebSocketWatch.withApiKey(sockets, 'key'),
    // Node and addresses are given as functions over local variables, so a change made after the
    // start is seen at the next connection.
    nodeUrl: () => nodeUrl,
    addresses: async () => addresses,
    onChange,
  });
  updates.start();
  return {
    sockets,
    onChange,
    updates,
    watch: (next: string[]) => {
      addresses = next;
      return updates.refresh();
    },
    moveTo: (url: string) => {
      nodeUrl = url;
      updates.restart();
    },
    last: () => sockets.connections.at(-1),
  };
}

/**
 * Even zero milliseconds lets pending promises settle, which connecting, subscribing and reading
 * frames depend on.
 */
const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

test('each account is listened to, and only what happens there is told', async () => {
  const { last, onChange } = startUpdates();
  await wait();
  const frames = last()?.sent.map((text) => parseJson(text));
  expect(frames).toMatchObject([
    { id: 1, method: 'accountSubscribe', params: ['a', { commitment: 'confirmed' }] },
    { id: 2, method: 'accountSubscribe', params: ['b', {}] },
  ]);
  // A subscription reply, a broken frame and a real notification go in, and just the last may
  // count.
  for (const frame of ['{"jsonrpc":"2.0","result":7,"id":1}', 'no JSON', notification]) {
    last()?.receive(frame);
  }
  await wait();
  expect(onChange).toHaveBeenCalledTimes(1);
});

test.each([
  ['ends', 'end'],
  ['breaks', 'fail'],
] as const)('a connection that %s is made anew, ever later until something is heard', async (_case, fail) => {
  const { last, sockets } = startUpdates();
  await wait();
  // The final delay stands twice to show that the wait stays at its longest once the list of
  // delays is used up.
  for (const delayMs of [5_000, 30_000, 120_000, 300_000, 300_000]) {
    const before = sockets.connections.length;
    last()?.[fail]();
    // One millisecond early there must be no new connection, which pins the delay from both sides.
    await wait(delayMs - 1);
    expect(sockets.connections).toHaveLength(before);
    await wait(1);
    expect(sockets.connections).toHaveLength(before + 1);
  }
  // A notification resets the count of retries, so the next wait is 5 seconds again and not 300.
  last()?.receive(notification);
  await wait();
  last()?.[fail]();
  const before = sockets.connections.length;
  await wait(5_000);
  expect(sockets.connections).toHaveLength(before + 1);
});

test('another node or account has a connection of its own, and the one before is closed', async () => {
  const { last, moveTo, sockets, updates, watch } = startUpdates();
  await wait();
  // An unchanged list must keep the connection, while the changed one below replaces it.
  await watch(['a', 'b']);
  expect(sockets.connections).toHaveLength(1);
  await watch(['a', 'c']);
  await wait();
  expect(last()?.sent.at(-1)).toContain('"c"');
  moveTo('https://second.test');
  await wait();
  expect(last()?.address.url).toBe('wss://second.test');
  expect(sockets.connections.map(({ isOpen }) => isOpen)).toEqual([false, false, true]);
  updates.stop();
  // Ten minutes is twice the longest retry delay, so a retry left over after the stop would show
  // up as a fourth connection.
  await wait(600_000);
  expect([last()?.isOpen, sockets.connections.length]).toEqual([false, 3]);
});

test('a node that lets nobody in is asked again', async () => {
  let isDown = true;
  const { sockets } = startUpdates(() => {
    if (isDown) {
      throw new SocketFailure('timeout', 'too late');
    }
  });
  await wait();
  // The first attempt has failed by now, and the retry after 5 seconds finds the server open.
  isDown = false;
  await wait(5_000);
  expect(sockets.connections).toHaveLength(1);
});

test.each([
  ['https://node.test:8899/path?x=1', 'wss://node.test:8899/path?x=1'],
  ['http://127.0.0.1:8899', 'ws://127.0.0.1:8899'],
])('%s tells what happens at %s', (nodeUrl, expected) => {
  expect(webSocketUrlFor(nodeUrl)).toBe(expected);
});
