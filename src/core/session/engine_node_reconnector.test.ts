/*
 * Drives the reconnector with a real session manager and a fake wallet, and checks which node
 * switches reach the open wallet. The log is collected in a list, because a switch that outlasts
 * the limit resolves to false and leaves a warning, while a failed one rejects.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { DaemonNode } from '../nodes/daemon_node';
import { AppLogger } from '../utils/logger';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { EngineNodeReconnector } from './engine_node_reconnector';
import { WalletSessionManager } from './wallet_session_manager';

let session: WalletSessionManager;
let reconnector: EngineNodeReconnector;
let lines: string[];

beforeEach(() => {
  lines = [];
  AppLogger.init(({ message }) => lines.push(message));
  session = new WalletSessionManager();
  reconnector = new EngineNodeReconnector(session);
});

afterEach(() => {
  AppLogger.init();
  vi.useRealTimers();
});

function nodeOf(coin: CoinType): DaemonNode {
  return DaemonNode.custom(coin, 'https://own.test:443') as DaemonNode;
}

function open(coin: CoinType): FakeLifecycleWallet {
  const wallet = FakeLifecycleWallet.opened(coin);
  session.begin('wallet', wallet);
  return wallet;
}

test('the open wallet of the coin goes to the node', async () => {
  expect(await reconnector.reconnect(nodeOf(CoinType.zano))).toBe(false);
  const wallet = open(CoinType.zano);
  // The user's wish does not override the coin: a node of another coin leaves the wallet without a
  // single call.
  expect(await reconnector.reconnect(nodeOf(CoinType.tron), { userInitiated: true })).toBe(false);
  expect(wallet.calls).toEqual([]);
  expect(await reconnector.reconnect(nodeOf(CoinType.zano))).toBe(true);
  expect(wallet.calls.map(([name]) => name)).toEqual(['connectToNode', 'startSync']);
  expect(wallet.node?.address).toBe('https://own.test:443');
});

test.each([
  { coin: CoinType.zano, userInitiated: false, moves: false },
  { coin: CoinType.zano, userInitiated: true, moves: true },
  { coin: CoinType.monero, userInitiated: false, moves: true },
])('during a restore scan ($coin.name, by the user: $userInitiated) it moves: $moves', async (example) => {
  open(example.coin).isRestoreScanActive = true;
  expect(await reconnector.reconnect(nodeOf(example.coin), example)).toBe(example.moves);
});

test('a slow engine is not waited for, and one that fails says so', async () => {
  vi.useFakeTimers();
  const wallet = open(CoinType.zano);
  // connectToNode stays pending until the test resolves it, so startSync can't be reached yet.
  const connecting = wallet.holdNext('connectToNode');
  const slow = reconnector.reconnect(nodeOf(CoinType.zano));
  // Exactly the default limit, since the reconnector is built without one of its own.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await slow).toBe(false);
  expect(lines.at(-1)).toBe(
    'Node switch to own.test:443 still applying after 10s; recorded — the engine bind completes in the background.',
  );
  // Running out of time cancels nothing: once connectToNode resolves, the same repointing goes on
  // to startSync.
  connecting.resolve();
  await vi.runAllTimersAsync();
  expect(wallet.calls.at(-1)).toEqual(['startSync']);

  // A failure within the limit reaches the caller as a rejection, not as false.
  wallet.failNext('startSync', new Error('no engine'));
  await expect(reconnector.reconnect(nodeOf(CoinType.zano))).rejects.toThrow('no engine');
});
