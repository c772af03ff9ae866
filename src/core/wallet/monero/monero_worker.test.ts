/*
 * Drives the worker against a fake engine and fake files, with fake timers, so that a time limit
 * passes only when a test moves the clock. Each test begins with a keys file and a cache in place.
 * engine.answers holds standing replies, answerNext queues replies for the next calls, and
 * holdNext leaves a call unanswered until the test resolves it. What reached the engine is read
 * back through calls and valuesOf.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import {
  EngineBusyException,
  EngineUnresponsiveException,
  MoneroWalletFilesDamagedException,
  NetworkException,
  WalletClosedException,
  WalletException,
} from '../../error/exceptions';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  PendingTransactionException,
  TransactionException,
} from '../../error/transaction_errors';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { MoneroEngines } from './monero_engines';
import { MoneroWorker } from './monero_worker';
import { FakeMoneroEngine } from './testing/fake_monero_engine';

const path = '/support/wallet_monero_1';
const file = { path, password: 'a password' };
const now = new Date('2026-08-07');

let engine: FakeMoneroEngine;
let files: FakeFileSystem;
let engines: MoneroEngines;

beforeEach(async () => {
  vi.useFakeTimers();
  engine = new FakeMoneroEngine();
  files = new FakeFileSystem();
  engines = new MoneroEngines(engine.engines);
  await files.writeText(`${path}.keys`, 'keys');
  await files.writeText(path, 'cache');
});
afterEach(() => void vi.useRealTimers());

/**
 * The async variant also lets promise callbacks run, so pass(0) is enough to let work that is
 * under way reach its next wait.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** So that a failure that the test looks at later is not an unhandled one. */
function started<T>(work: Promise<T>): Promise<T> {
  // The original promise is returned, not the caught one, so the test still sees the rejection.
  work.catch(() => {});
  return work;
}

async function opened(): Promise<MoneroWorker> {
  const worker = new MoneroWorker(engines, files);
  await worker.open(file);
  return worker;
}

/**
 * Races the end of the process against one turn of the clock, so a process that still runs gives
 * false and doesn't hang the test. The default is evaluated at each call and takes the newest
 * process. With no process at all the result is undefined.
 */
async function hasEnded(process = engine.engines.processes.at(-1)): Promise<boolean> {
  return Promise.race([process?.ended.then(() => true), pass(0).then(() => false)]) as Promise<boolean>;
}

// Only the first status reports a fault, so the second openWallet succeeds and the new cache is
// stored once. The earlier .corrupt file gives way to the newly damaged cache, and the keys stay
// as they were.
test('a damaged cache is moved aside and built anew from the keys', async () => {
  await files.writeText(`${path}.corrupt`, 'an earlier one');
  await files.writeText(`${path}.unportable`, '');
  engine.answerNext('status', 1);
  engine.answers.errorString = 'Wallet cache DOES NOT CORRESPOND to wallet_monero_1.keys';
  await opened();
  expect(await files.readText(`${path}.corrupt`)).toBe('cache');
  expect(await files.exists(path)).toBe(false);
  expect(await files.exists(`${path}.unportable`)).toBe(false);
  expect(await files.readText(`${path}.keys`)).toBe('keys');
  expect(engine.valuesOf('openWallet')).toHaveLength(2);
  expect(engine.valuesOf('store')).toHaveLength(1);
});

// The second row also contains "failed to read", yet isn't damage: a wallet that another program
// holds open must not be taken for a broken one.
test.each([
  ['failed to read file wallet.keys', MoneroWalletFilesDamagedException],
  ['wallet.keys is opened by another wallet program: failed to read', WalletException],
  ['invalid password', WalletException],
  ['no such luck', WalletException],
])('"%s" leaves the files alone', async (error, expected) => {
  engine.answers.status = 1;
  engine.answers.errorString = error;
  const failure = await opened().catch((reason) => reason);
  // Compared by constructor, because a check with instanceof would let a subclass pass for
  // WalletException.
  expect(failure.constructor).toBe(expected);
  expect(failure.message).toBe(`Monero open failed: ${error}`);
  expect(await files.readText(path)).toBe('cache');
  expect(await hasEnded()).toBe(true);
});

// Moving the cache aside only helps if the keys can rebuild it. Without them it has to stay where
// it is.
test('nothing is moved when there are no keys to build a cache from', async () => {
  await files.delete(`${path}.keys`);
  engine.answers.status = 1;
  engine.answers.errorString = 'std::bad_alloc';
  await expect(opened()).rejects.toThrow(
    new MoneroWalletFilesDamagedException(
      'Monero open failed: std::bad_alloc (no cache to rebuild, or the keys file is missing)',
    ),
  );
  expect(await files.readText(path)).toBe('cache');
});

test('binding a node does not move the scan start', async () => {
  const worker = await opened();
  // The engine gives 2,000,000 at the first reading and 3,700,000 at the second, as if the bind
  // had moved it. The worker has to write the first value back.
  engine.answerNext('getRefreshFromBlockHeight', 2_000_000, 3_700_000);
  await worker.connectToNode('node.test:443');
  expect(engine.valuesOf('setRefreshFromBlockHeight')).toEqual([[1, 2_000_000]]);
});

// The pin lies 720 blocks below the tip: 3,000,000 gives 2,999,280, while 700 would give -20 and
// is held at 0. For 3,740,000 the same sum gives 3,739,280, but the pin is held at 3,734,503. At
// 3,800,000 none is set.
test.each([
  { tip: 700, pin: 0 },
  { tip: 3_000_000, pin: 2_999_280 },
  // Nor may it leave out the days until the chain gets there.
  { tip: 3_740_000, pin: 3_734_503 },
  // From there on everything that the wallet is paid would stay unseen.
  { tip: 3_800_000, pin: null },
])('a new wallet scans from $pin when its daemon claims the height $tip', async ({ tip, pin }) => {
  const worker = await opened();
  // The first two readings say 0, which is unknown, so the worker has to ask again before it sees
  // the tip. The 600 ms below cover the waits between.
  engine.answerNext('daemonBlockChainHeight', 0, 0);
  engine.answers.daemonBlockChainHeight = tip;
  const pinning = worker.pinScanStartToChainTip(now);
  await pass(600);
  await pinning;
  expect(engine.valuesOf('setRefreshFromBlockHeight')).toEqual(pin === null ? [] : [[1, pin]]);
});

// The largest amount that passes is 2^63 - 1. A sweep carries no amount and is told to the engine
// as 0.
test.each([
  [{ amount: 5n }, 5n],
  [{ amount: 2n ** 63n - 1n }, 2n ** 63n - 1n],
  [{ amount: 5n, sweep: true }, 0n],
])('for %o the engine is told %s', async (order, amount) => {
  const worker = await opened();
  await worker.buildTransaction({ address: '4…', ...order });
  expect(engine.valuesOf('createTransaction')).toEqual([[1, amount, '4…']]);
});

// Since 0 means a sweep to the engine, a plain order for 0 must be refused before the engine hears
// of it. 2^63 is one more than the largest amount allowed.
test.each([0n, -1n, 2n ** 63n])('the amount %s never becomes the sign for all there is', async (amount) => {
  const worker = await opened();
  await expect(worker.buildTransaction({ amount, address: '4…' })).rejects.toThrow(
    new WalletException(`Monero amount out of engine range: ${amount}`),
  );
  expect(engine.valuesOf('createTransaction')).toEqual([]);
});

test.each([
  ['Not enough money in unlocked balance', InsufficientFundsException],
  ['wrong address', WalletException],
  ['no connection to daemon', NetworkException],
  // The same, when none has answered since the wallet was opened.
  ['Failed to get earliest fork height', NetworkException],
])('a transfer that could not be built because of "%s"', async (error, expected) => {
  const worker = await opened();
  // The fault sits on the pending transaction and not on the wallet's own status, so the worker
  // has to look there.
  engine.answers.pendingStatus = 1;
  engine.answers.pendingError = error;
  const failure = await worker.buildTransaction({ amount: 5n, address: '4…' }).catch((reason) => reason);
  expect(failure.constructor).toBe(expected);
  expect(failure.message).toBe(`Monero transfer build failed: ${error}`);
});

// The outcome decides first, and the reason only divides the refusals: one that names a double
// spend becomes a PendingTransactionException. "unsent" is a plain network failure, since nothing
// left, while after "unknown" the payment may have arrived.
test.each([
  ['refused', 'the daemon refused the transaction: fee too low', TransactionException],
  ['refused', 'the daemon refused the transaction: double spend, invalid input', PendingTransactionException],
  ['unsent', "the daemon can't be reached, and nothing was sent", NetworkException],
  ['unknown', 'the answer of the daemon timed out', BroadcastUncertainException],
] as const)('a payment that is %s because "%s" is told as %o', async (outcome, reason, expected) => {
  const worker = await opened();
  engine.answers.send = { outcome, reason };
  const failure = await worker.send('signed', false).catch((error) => error);
  expect(failure.constructor).toBe(expected);
  expect(failure.message).toBe(`Monero transfer broadcast failed: ${reason}`);
});

test('a payment during which the engine ends may have left, and one that came after its end has not', async () => {
  const worker = await opened();
  engine.holdNext('send');
  const paying = started(worker.send('signed', false));
  // Lets the payment reach the engine before the crash; what matters here is a call that was
  // already handed over.
  await pass(0);
  engine.engines.processes[0]?.crash();
  await expect(paying).rejects.toThrow(BroadcastUncertainException);
  await expect(worker.send('signed', false)).rejects.toThrow(EngineStoppedException);
});

test('the wallet is closed when the work on it has ended, and not before', async () => {
  const worker = await opened();
  const reading = engine.holdNext('history');
  const history = worker.getHistory();
  const closing = worker.close();
  // Closing turns new work away at once, although the earlier reading is still held.
  await expect(worker.getBalances()).rejects.toThrow(
    new WalletClosedException('Monero wallet operation attempted before open()'),
  );
  await pass(1_000);
  expect(engine.valuesOf('closeWallet')).toEqual([]);
  reading.resolve();
  expect(await history).toEqual([]);
  await closing;
  const names = engine.calls.map(([name]) => name);
  // The store has to come before closeWallet, while the wallet can still be written.
  expect(names.slice(-4)).toEqual(['stop', 'pauseRefresh', 'store', 'closeWallet']);
  expect(await hasEnded()).toBe(true);
});

test('nobody opens a wallet that an earlier close still writes', async () => {
  const worker = await opened();
  const storing = engine.holdNext('store');
  const closing = worker.close();
  // The close returns to its caller although the store is still held, but the path stays taken
  // until the store ends.
  await pass(5_000);
  await closing;
  await expect(opened()).rejects.toThrow(EngineBusyException);
  // The refused open didn't start a second engine.
  expect(engine.engines.processes).toHaveLength(1);
  storing.resolve();
  await pass(0);
  await opened();
});

test('a close that never ends is cut short by the end of its engine', async () => {
  const worker = await opened();
  engine.holdNext('stop');
  const closing = worker.close();
  // After this time the engine is ended even though stop never answered, which also frees the path
  // for the next open.
  await pass(30_000);
  await closing;
  expect(await hasEnded()).toBe(true);
  await opened();
});

test.each([
  { action: 'open', call: 'openWallet' as const, enter: (worker: MoneroWorker) => worker.open(file) },
  {
    action: 'create',
    call: 'createWallet' as const,
    enter: (worker: MoneroWorker) => worker.generate(file, 0),
  },
  {
    action: 'restore',
    call: 'recoveryWallet' as const,
    enter: (worker: MoneroWorker) =>
      worker.restore({ ...file, seed: 'a seed', seedOffset: '', restoreHeight: 0, nodeUrl: null }),
  },
])('an engine that does not answer to $action is ended', async ({ action, call, enter }) => {
  const worker = new MoneroWorker(engines, files);
  engine.holdNext(call);
  // The rejection comes while the clock is moved, before the expectation below is attached, so it
  // needs started().
  const entering = started<unknown>(enter(worker));
  await pass(30_000);
  await expect(entering).rejects.toThrow(
    new EngineUnresponsiveException(`The Monero engine did not respond to ${action} in time`),
  );
  expect(await hasEnded()).toBe(true);
  // The hold was for one call only. The same worker must be able to enter again after a failed
  // attempt.
  await enter(worker);
});

test('a wallet that is closed while it opens does not stay behind', async () => {
  const worker = new MoneroWorker(engines, files);
  engine.holdNext('openWallet');
  const opening = started(worker.open(file));
  // Without this turn the close could come before openWallet was asked at all.
  await pass(0);
  await worker.close();
  await expect(opening).rejects.toThrow(WalletException);
  expect(await hasEnded()).toBe(true);
});

test('a new wallet without a phrase is none', async () => {
  // An empty text is how the engine shows a failure here. It must not reach the caller as a
  // phrase.
  engine.answers.seed = '';
  const worker = new MoneroWorker(engines, files);
  await expect(worker.generate(file, 0)).rejects.toThrow(WalletException);
});
