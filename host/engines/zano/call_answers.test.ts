/*
 * Tests which engine calls are answered at once, which wait their turn behind a wallet that still
 * reads the chain, and what a reset does to those that wait. Each test has a practice host of its
 * own and steers it through configure: scan speed, delays, ready-made replies, lost nodes. A call
 * counts as waiting when it loses a race against a short timer.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type PracticeHost, startPracticeHost } from './testing/practice_host';

let host: PracticeHost;
beforeEach(async () => {
  host = await startPracticeHost();
});
afterEach(() => host.stop());

/**
 * CallAnswers writes an EngineRefusal in this shape. It is a reply and not a rejected promise, so
 * Promise.all can collect several of them.
 */
const wasReset = { error: { code: -1, message: 'the engine was reset before it came to this call' } };

/** Whether the call is still without an answer after a while. */
async function waits(call: Promise<unknown>): Promise<boolean> {
  // Losing the race does not cancel the call, so a test can await the same promise afterwards.
  const later = new Promise((resolve) => setTimeout(resolve, 100, 'later'));
  return (await Promise.race([call, later])) === 'later';
}

test('a restored wallet grows into the chain; meanwhile only its status is to be had', async () => {
  const { engine: payer, address, seed } = await host.createWallet('first');
  await host.fund(address, '3', 'ZANO');
  const { current_daemon_height: height } = await payer.ask('getWalletStatus');

  // At a thirtieth of the chain per second, reading all of it takes 30 seconds, so the scan is
  // still under way during the checks below.
  await host.configure({ scanSpeed: height / 30 });
  const engine = await host.startEngine();
  await engine.call('restore', seed, '/support/second', 'password', '');
  // Nothing scans before startSync, so this is answered at once. The same question has to wait
  // further down.
  expect((await engine.ask('getWalletInfo')).wi).toMatchObject({ address, balances: [] });
  expect(await engine.ask('getWalletStatus')).toMatchObject({
    current_daemon_height: 0,
    is_daemon_connected: false,
  });

  await engine.startSync();
  const early = await engine.ask('getWalletStatus');
  expect(early).toMatchObject({ wallet_state: 1, is_in_long_refresh: true, is_daemon_connected: true });
  expect(early.sync_speed).toBeGreaterThan(0);
  const info = engine.ask('getWalletInfo');
  expect(await waits(info)).toBe(true);
  await engine.sync('run_wallet');
  const late = await engine.ask('getWalletStatus');
  expect(late.current_wallet_height).toBeGreaterThan(early.current_wallet_height);
  // Progress is rounded down to whole percents. The 100 ms of waiting cover about a third of one
  // percent of the chain, so the number may stay the same while the height grows.
  expect(late.progress).toBeGreaterThanOrEqual(early.progress);
  expect(late.progress).toBeLessThan(100);

  // Now the whole chain takes about 10 ms, which brings the answer that was held back.
  await host.configure({ scanSpeed: 100 * height });
  expect((await info).wi.balances).toMatchObject([{ total: 3_000_000_000_000 }]);
  expect(await engine.ask('getWalletStatus')).toMatchObject({
    wallet_state: 2,
    is_in_long_refresh: false,
    progress: 100,
  });
});

test('a reset frees all who wait, pays nothing late and lets the next wallet open without init', async () => {
  const { seed, address, engine: first } = await host.createWallet('first');
  await host.fund(address, '3', 'ZANO');
  // At speed 0 the scan never catches up, so only the reset can free the calls below.
  await host.configure({ scanSpeed: 0 });
  const engine = await host.startEngine();
  await engine.call('restore', seed, '/support/second', 'password', '');
  await engine.startSync();
  expect((await engine.invoke('get_restore_info')).error.message).toBe('BUSY');

  const parked = [
    engine.invoke('transfer', { destinations: [{ address, amount: 1 }], fee: 10_000_000_000 }),
    engine.call('open', '/support/first', 'password'),
    engine.ask('closeWallet'),
  ];
  // One answer among the three would be enough to win against the timer, so this shows that all of
  // them wait.
  expect(await waits(Promise.race(parked))).toBe(true);
  await engine.call('reset');
  expect(await Promise.all(parked)).toEqual([wasReset, wasReset, wasReset]);
  expect(await engine.ask('getWalletStatus')).toHaveProperty('error');

  await engine.call('open', '/support/first', 'password');
  expect((await engine.ask('getWalletInfo')).wi.address).toBe(address);
  expect(await engine.call('open', '/support/second', 'password')).toHaveProperty('error');
  await host.configure({});
  // The one transfer is the funding. The parked payment would appear as a second one if it had
  // still been made after the reset.
  expect((await first.invoke('get_recent_txs_and_info', { count: 10 })).transfers).toHaveLength(1);
});

test('init says when it was done before, until a reset', async () => {
  const engine = await host.startEngine();
  // startEngine has already been through init, so this one is a repetition.
  expect(await engine.call('init', '', '/support', 0)).toEqual({ return_code: 'ALREADY_EXISTS' });
  await engine.call('reset');
  expect(await engine.call('init', '', '/support', 0)).toEqual({ return_code: 'OK' });
});

test('a late answer keeps the engine busy, and a reset brings it at once', async () => {
  const { engine } = await host.createWallet('first');
  await engine.ask('closeWallet');
  // The delay comes after the work is done. The reset therefore cuts short only the wait, and the
  // first open still brings its real result instead of a refusal.
  await host.configure({ delays: { ZANO_PlainWallet_open: 60_000 } });
  const open = engine.call('open', '/support/first', 'password');
  expect(await waits(Promise.race([open, engine.call('open', '/support/first', 'password')]))).toBe(true);
  await engine.call('reset');
  expect(await open).toEqual({ wallet_id: 1 });
});

test('a wallet loses its node with the network of the device, and finds it again', async () => {
  const { engine } = await host.createWallet('first');
  for (const isOnline of [false, true]) {
    await host.setOnline(isOnline);
    await expect.poll(() => engine.ask('getWalletStatus')).toMatchObject({ is_daemon_connected: isOnline });
  }
  await host.setOnline(false);
  const later = await host.createWallet('second');
  expect(await later.engine.ask('getWalletStatus')).toMatchObject({ is_daemon_connected: false });
});

test('tests choose replies, the status and which nodes are lost', async () => {
  const { engine } = await host.createWallet('first');
  const busy = { error: { code: -1, message: 'BUSY' } };
  // A ready-made reply is returned before the method's work would start, so get_restore_info says
  // BUSY here although no scan holds it up.
  await host.configure({
    replies: { store: '', get_restore_info: busy },
    status: { wallet_state: 3 },
    lostNodes: ['node.test:443'],
  });
  expect(await engine.invoke('store')).toEqual({});
  expect(await engine.invoke('get_restore_info')).toEqual(busy);
  const lost = await engine.ask('getWalletStatus');
  expect(lost).toMatchObject({ wallet_state: 3, is_daemon_connected: false });
  // The wallet had reached its node before, and losing the node leaves the last known chain height
  // in place.
  expect(lost.current_daemon_height).toBeGreaterThan(0);
  // Binding to a node sets the known chain height back to 0. This one counts as lost, so the
  // height stays there.
  await engine.sync('reset_connection_url', 'https://node.test:443');
  expect(await engine.ask('getWalletStatus')).toMatchObject({
    current_daemon_height: 0,
    is_daemon_connected: false,
  });
  await engine.sync('reset_connection_url', 'other.test:443');
  expect(await engine.ask('getWalletStatus')).toMatchObject({ is_daemon_connected: true });
});
