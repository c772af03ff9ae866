/*
 * Checks how workers that share one gate take turns with a single engine, above all when calls
 * hang, fail or land late. Each test gets a fresh fake engine and gate, parks or fails calls by
 * name, moves fake time to a limit and then compares the exact list of engine calls. That list is
 * the main evidence: a lone `open` means the engine was fit for the next wallet, while `reset` and
 * `init` before it mean it had to be cleared first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import {
  EngineBusyException,
  EngineUnresponsiveException,
  RpcException,
  WalletClosedException,
  WalletException,
} from '../../error/exceptions';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { EngineGate } from './engine_gate';
import { FakeZanoEngine } from './testing/fake_zano_engine';
import { WalletWorker } from './wallet_worker';

const wallet = { path: '/support/wallet_zano_1', password: 'a password' };
const restored = { ...wallet, seed: 'a seed', passphrase: '' };
const inForeground = { budgetMs: 8_000, isPaused: false };
const inBackground = { budgetMs: 2_000, isPaused: true };
const busy = new EngineBusyException('The wallet engine is still busy with the previous wallet');

let engine: FakeZanoEngine;
let gate: EngineGate;

beforeEach(() => {
  vi.useFakeTimers();
  engine = new FakeZanoEngine();
  gate = new EngineGate({ engines: engine.engines, files: new FakeFileSystem(() => 0) });
});
afterEach(() => void vi.useRealTimers());

/**
 * Also lets promises that are ready go on, which is why `pass(0)` is used after a call is let go
 * or a process crashes.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** So that a failure that the test looks at later is not an unhandled one. */
function started<T>(work: Promise<T>): Promise<T> {
  // Marks the promise as handled but returns the original, so a later `rejects` still sees the
  // failure.
  work.catch(() => {});
  return work;
}

/**
 * Makes a new worker on the shared gate, so a second call within a test stands for the next
 * wallet.
 */
async function opened(): Promise<WalletWorker> {
  const worker = new WalletWorker(gate);
  await worker.open(wallet);
  return worker;
}

/** What the engine is called for while `work` runs. */
async function callsOf(work: () => Promise<unknown>): Promise<readonly string[]> {
  // Only calls begun from here on are listed. One that was parked earlier doesn't show up again
  // when it lands.
  const before = engine.calls.length;
  await work();
  return engine.names.slice(before);
}

test('one wallet at a time is open in the engine', async () => {
  const first = await opened();
  expect(engine.calls).toEqual([
    ['init', '/support'],
    ['open', '/support/wallet_zano_1', 'a password'],
  ]);
  const second = new WalletWorker(gate);
  for (const enter of [
    () => second.open(wallet),
    () => second.restore(restored),
    () => second.generate(wallet),
  ]) {
    // The empty list shows that the refusal comes from the gate, before the engine is called at
    // all.
    expect(await callsOf(() => expect(enter()).rejects.toThrow(busy))).toEqual([]);
  }
  expect(await callsOf(() => first.close(inForeground))).toEqual(['closeWallet']);
  // No second `init`: after an orderly close the engine stays initialised.
  expect(await callsOf(() => second.open(wallet))).toEqual(['open']);
});

test.each([
  { entrance: 'open', enter: (worker: WalletWorker) => worker.open(wallet), limit: 30_000, error: busy },
  {
    entrance: 'generate',
    enter: (worker: WalletWorker) => worker.generate(wallet),
    limit: 30_000,
    error: new EngineUnresponsiveException('The wallet engine did not respond to generate in time'),
  },
  {
    entrance: 'restore',
    enter: (worker: WalletWorker) => worker.restore(restored),
    limit: 60_000,
    error: new EngineUnresponsiveException('The wallet engine did not respond to restore in time'),
  },
])('$entrance that lands late is closed, and the engine is busy until then', async (late) => {
  // Parks the next call of this name until `resolve`, as if the engine were slow.
  const landing = engine.holdNext(late.entrance);
  const entering = started<unknown>(late.enter(new WalletWorker(gate)));
  await pass(late.limit);
  await expect(entering).rejects.toThrow(late.error);
  // The caller has given up, but the engine may still open the wallet, so nobody else is let in
  // yet.
  await expect(opened()).rejects.toThrow(busy);

  landing.resolve();
  await pass(0);
  // The handle 1 comes from the late answer. Nobody waits for that wallet any more, so it is
  // closed at once.
  expect(engine.calls.at(-1)).toEqual(['closeWallet', 1]);
  expect(await callsOf(opened)).toEqual(['open']);
});

test('a late wallet that the engine does not let go of is reset away before the next', async () => {
  const landing = engine.holdNext('restore');
  const restoring = started(new WalletWorker(gate).restore(restored));
  await pass(60_000);
  await expect(restoring).rejects.toThrow(WalletException);
  // Now the clean-up hangs too. After 2 seconds the next wallet is let in, but only by way of a
  // reset, which also calls for a new `init`.
  engine.holdNext('closeWallet');
  landing.resolve();
  await pass(2_000);
  const again = () => new WalletWorker(gate).restore(restored);
  expect(await callsOf(again)).toEqual(['reset', 'init', 'restore']);
});

test('a close that takes too long keeps the engine busy until it lands', async () => {
  const worker = await opened();
  const landing = engine.holdNext('closeWallet');
  // Not awaited here, because the close ends only once the fake time has moved on.
  const closing = worker.close(inForeground);
  // The whole budget of `inForeground`. `close` then returns although the engine hasn't answered.
  await pass(8_000);
  await closing;
  await expect(opened()).rejects.toThrow(busy);
  let isIdle = false;
  void gate.whenEngineIdle().then(() => {
    isIdle = true;
  });
  // Time alone doesn't free the engine here, 18 seconds after the close began. Only the landing
  // does, and then no reset is needed.
  await pass(10_000);
  expect(isIdle).toBe(false);

  landing.resolve();
  await pass(0);
  expect(isIdle).toBe(true);
  expect(await callsOf(opened)).toEqual(['open']);
});

test('in the background nobody waits long for such a close: the engine is reset under it', async () => {
  const worker = await opened();
  engine.holdNext('closeWallet');
  const closing = worker.close(inBackground);
  await pass(2_000);
  await closing;
  // Resolves although the close is still parked, unlike after a close in the foreground.
  await gate.whenEngineIdle();
  const calls = callsOf(opened);
  // The next wallet gives the parked close 5 seconds more. One millisecond before that there is no
  // reset yet.
  await pass(4_999);
  expect(engine.names).not.toContain('reset');
  await pass(1);
  expect(await calls).toEqual(['reset', 'init', 'open']);
});

test('after a close that failed the engine is reset soon, if nobody opens a wallet before', async () => {
  const worker = await opened();
  engine.failNext('closeWallet', new Error('a fault'));
  await worker.close(inForeground);
  // The reset comes by itself within 2 seconds, so the next wallet has just `init` and `open` left
  // to do.
  expect(await callsOf(() => pass(2_000))).toEqual(['reset']);
  expect(await callsOf(opened)).toEqual(['init', 'open']);
});

test('a close does not wait behind parked calls but resets the engine', async () => {
  const worker = await opened();
  // This read is never let go, so a `closeWallet` queued behind it would not get its turn.
  engine.holdNext('getWalletInfo');
  const reading = started(worker.getWalletInfo());
  const closing = worker.close(inForeground);
  await pass(2_000);
  await closing;
  // `reset` stands in the place of `closeWallet`.
  expect(engine.names).toEqual(['init', 'open', 'getWalletInfo', 'reset']);
  // With the 2 seconds above this makes 20, the read's own limit. The close doesn't cut the read
  // short.
  await pass(18_000);
  await expect(reading).rejects.toThrow(EngineUnresponsiveException);
  expect(await callsOf(opened)).toEqual(['open']);
});

test('a scan interrupt that takes too long keeps the engine busy until it lands', async () => {
  const worker = await opened();
  const landing = engine.holdNext('reset');
  const interrupting = started(worker.interruptForSwitch());
  // The interrupt is itself a `reset` call, and its caller waits for it at most 20 seconds.
  await pass(20_000);
  await expect(interrupting).rejects.toThrow(
    new EngineBusyException('The wallet engine is still stopping the previous scan'),
  );
  await expect(opened()).rejects.toThrow(busy);
  const idle = gate.whenEngineIdle();
  landing.resolve();
  await idle;
  // The interrupt did land, so the engine counts as clean and isn't reset a second time.
  expect(await callsOf(opened)).toEqual(['open']);
});

test('an interrupt that failed leaves a dirty engine, which is reset before the next wallet', async () => {
  const worker = await opened();
  engine.failNext('reset', new Error('a fault'));
  await expect(worker.interruptForSwitch()).rejects.toThrow(
    new WalletException('Wallet interrupt scan for switch failed: Error: a fault'),
  );
  // Only the first `reset` was set to fail, so the one before the next wallet goes through.
  expect(await callsOf(opened)).toEqual(['reset', 'init', 'open']);
});

test('a wallet whose scan can not be interrupted now does not keep the engine busy for ever', async () => {
  const first = await opened();
  // This close stays parked to the end of the test, and the second wallet is opened while it
  // hangs.
  engine.holdNext('closeWallet');
  const closing = first.close(inBackground);
  await pass(2_000);
  await closing;
  const opening = opened();
  // The 5 seconds that the second wallet waits before it resets the engine under the parked close.
  await pass(5_000);
  const second = await opening;
  // Refused without any time passing, because the first wallet's close is still under way in the
  // engine.
  await expect(second.interruptForSwitch()).rejects.toThrow(
    new EngineBusyException('The wallet engine is still finishing another operation'),
  );
  const calls = callsOf(opened);
  await pass(5_000);
  // The refused interrupt leaves the second wallet's scan in the engine, so the third wallet waits
  // its 5 seconds and resets as well.
  expect(await calls).toEqual(['reset', 'init', 'open']);
});

test('a close that lands late says nothing of the wallet after it', async () => {
  const first = await opened();
  const landing = engine.holdNext('closeWallet');
  const closing = first.close(inBackground);
  await pass(2_000);
  await closing;
  const opening = opened();
  await pass(5_000);
  const second = await opening;
  await expect(second.interruptForSwitch()).rejects.toThrow(EngineBusyException);
  // The first wallet's close lands only now, when the second wallet has already been refused its
  // interrupt.
  landing.resolve();
  await pass(0);
  const again = () => new WalletWorker(gate).restore(restored);
  // The landing must not make the engine pass for clean: it tells of the first wallet, while the
  // second was never closed. Without the reset the restore would meet that wallet.
  expect(await callsOf(again)).toEqual(['reset', 'init', 'restore']);
});

test('after a refusal the engine is reset, for it may hold a wallet that nobody knows', async () => {
  // The fake hands a text on as it is, so this is an empty reply, not an empty JSON object.
  engine.answers.generate = '';
  await expect(new WalletWorker(gate).generate(wallet)).rejects.toThrow(WalletException);
  const again = () => new WalletWorker(gate).restore(restored);
  expect(await callsOf(again)).toEqual(['reset', 'init', 'restore']);
});

test('an engine that never lets go of a wallet is ended, and another one takes the next', async () => {
  const worker = await opened();
  engine.holdNext('closeWallet');
  const closing = worker.close(inForeground);
  // The close itself returned after its 8 seconds. The engine stays busy behind it, here for 299
  // seconds.
  await pass(299_000);
  await closing;
  await expect(opened()).rejects.toThrow(busy);
  // Completes 300 seconds, after which the engine is given up. The new one needs `init` but no
  // `reset`, as it has held no wallet.
  await pass(1_000);
  expect(await callsOf(opened)).toEqual(['init', 'open']);
});

test('what is answered after the end of a wallet may be about the next', async () => {
  const worker = await opened();
  const answer = engine.holdNext('getWalletInfo');
  const reading = started(worker.getWalletInfo());
  const closing = worker.close(inForeground);
  // The answer comes after `close` has begun. It arrives in good time, but is dropped in favour of
  // `WalletClosedException`.
  answer.resolve();
  await closing;
  await expect(reading).rejects.toThrow(WalletClosedException);
});

test('a failed open is tried once more on an engine that was reset', async () => {
  engine.answers.open = { error: { code: -1, message: 'WRONG_PASSWORD' } };
  const opening = opened();
  await expect(opening).rejects.toThrow(new RpcException('Zano invoke "open" failed: WRONG_PASSWORD'));
  // Exactly one more try, even for a wrong password. The error of the second try reaches the
  // caller.
  expect(engine.names).toEqual(['init', 'open', 'reset', 'init', 'open']);
});

test('an engine that was initialised before is reset', async () => {
  engine.answers.init = { return_code: 'ALREADY_EXISTS' };
  // The second `init` gets the same answer from the fake, and the wallet is opened all the same,
  // so there is one reset and no loop.
  expect(await callsOf(opened)).toEqual(['init', 'reset', 'init', 'open']);
});

test.each(['', { error: 'no room' }])(
  'after the answer %j the engine is initialised again for the next wallet',
  async (answer) => {
    engine.answers.init = answer;
    // Neither answer stops this wallet from being opened. They only keep the engine from being
    // taken as initialised.
    const worker = await opened();
    await worker.close(inForeground);
    engine.answers.init = { return_code: 'OK' };
    expect(await callsOf(opened)).toEqual(['init', 'open']);
  },
);

test('an engine that does not answer to init is not used', async () => {
  engine.holdNext('init');
  const opening = started(opened());
  await pass(10_000);
  await expect(opening).rejects.toThrow('The wallet engine is not responding (init timed out)');
  // No `open` follows, and no second `init`.
  expect(engine.names).toEqual(['init']);
});

test('an operation that takes more than a minute no longer holds up the next, and still answers', async () => {
  // The third argument of `setTimeout` is passed to `resolve`, so the operation gives "done" after
  // 70 seconds.
  const slow = gate.run('slow', () => new Promise((resolve) => setTimeout(resolve, 70_000, 'done')));
  const ended: string[] = [];
  void slow.then(() => ended.push('slow'));
  void gate.run('next', async () => ended.push('next'));
  await pass(59_999);
  expect(ended).toEqual([]);
  // The 60th second ends the wait of the next operation. The slow one isn't cancelled: its result
  // arrives 10 seconds later.
  await pass(1);
  expect(ended).toEqual(['next']);
  await pass(10_000);
  expect(ended).toEqual(['next', 'slow']);
  expect(await slow).toBe('done');
});

test.each([
  {
    call: 'getWalletInfo',
    read: (worker: WalletWorker) => worker.getWalletInfo(),
    limit: 20_000,
    error: new EngineUnresponsiveException('Zano getWalletInfo gave up after 0:00:20.000000'),
  },
  {
    call: 'get_restore_info',
    read: (worker: WalletWorker) => worker.getRestoreInfo(''),
    limit: 20_000,
    error: new EngineUnresponsiveException('Zano invoke "get_restore_info" gave up after 0:00:20.000000'),
  },
  {
    call: 'getWalletStatus',
    read: (worker: WalletWorker) => worker.getWalletStatus(),
    limit: 5_000,
    error: new WalletException(
      'Wallet getWalletStatus failed: EngineTimeoutException: no answer after 0:00:05.000000',
    ),
  },
])('nobody waits for ever for $call', async ({ call, read, limit, error }) => {
  const worker = await opened();
  const answer = engine.holdNext(call);
  const reading = started(read(worker));
  await pass(limit);
  await expect(reading).rejects.toThrow(error);
  answer.resolve();
  // A read that timed out leaves the wallet usable: once the late answer has landed, the same call
  // works again and gives the fake's usual `{}`.
  expect(await read(worker)).toEqual({});
});

test('a payment is waited for however long it takes', async () => {
  const worker = await opened();
  // Given as text so that the digits stay as they are: 2^64 - 1 is more than a JavaScript number
  // can hold exactly. It must come out as a bigint.
  engine.answers.transfer = '{"result":{"tx_hash":"ab","fee":18446744073709551615}}';
  const answer = engine.holdNext('transfer');
  const paying = worker.invoke('transfer', { amount: 2n ** 63n - 1n });
  // An hour, far beyond the limits of the reads above. Giving up early would leave open whether
  // the payment was sent.
  await pass(3_600_000);
  answer.resolve();
  expect(await paying).toEqual({ tx_hash: 'ab', fee: 2n ** 64n - 1n });
  expect(engine.calls.at(-1)).toEqual(['transfer', 1, { amount: 2n ** 63n - 1n }]);
});

test('the node and the refresh loop are left to an engine that does not answer', async () => {
  const worker = await opened();
  engine.holdNext('reset_connection_url');
  engine.holdNext('run_wallet');
  const calls = [worker.resetConnectionUrl('HTTPS://node.test:443//'), worker.runWallet()];
  await pass(10_000);
  // A missing answer isn't an error for these two: after 10 seconds they end with nothing and with
  // an empty object.
  expect(await Promise.all(calls)).toEqual([undefined, {}]);
  // The scheme is put in lower case and the slashes at the end are taken off before the engine
  // gets the address.
  expect(engine.calls).toContainEqual(['reset_connection_url', 1, 'https://node.test:443']);
  engine.answers.run_wallet = { error: 'a refusal' };
  // Silence is tolerated, but a refusal that does arrive is still thrown.
  await expect(worker.runWallet()).rejects.toThrow(RpcException);
});

test('only an open wallet is asked', async () => {
  const worker = new WalletWorker(gate);
  await expect(worker.getWalletInfo()).rejects.toThrow(
    new WalletClosedException('Wallet operation attempted before open()'),
  );
  await worker.open(wallet);
  // Not awaited, so that the next call falls into the teardown, which has a message of its own.
  const closing = worker.close(inForeground);
  await expect(worker.getConnectivityStatus()).rejects.toThrow(
    new WalletClosedException('Wallet operation attempted during teardown'),
  );
  await closing;
});

test('a wallet whose engine crashed says so, and the next one gets a new engine', async () => {
  const worker = await opened();
  engine.engines.processes[0]?.crash();
  // Lets the news of the crash arrive before the wallet is asked.
  await pass(0);
  await expect(worker.getWalletStatus()).rejects.toThrow(EngineStoppedException);
  expect(await callsOf(opened)).toEqual(['init', 'open']);
  // The old worker is closed after the new wallet has been opened, and must not reach the engine
  // that now holds it.
  expect(await callsOf(() => worker.close(inForeground))).toEqual([]);
  expect(engine.engines.processes).toHaveLength(2);
});
