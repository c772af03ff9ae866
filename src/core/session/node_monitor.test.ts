/*
 * Drives the monitor on a fake clock, with a fake wallet that emits sync statuses and a map of how
 * far each node lags. The helper that emits a status also advances the clock and returns the
 * resulting state, so elapsed time adds up over successive calls within a test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
  type SyncStatus,
} from '../wallet/sync_status';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import type { NodeMonitor } from './node_monitor';
import { newNodeMonitor } from './testing/new_node_monitor';
import { WalletSessionManager } from './wallet_session_manager';

const [own, preset] = ['http://own.test:8545', 'https://preset.test:443'];
const { instance: synced } = SyncedSyncStatus;

let session: WalletSessionManager;
let monitor: NodeMonitor;
let wallet: FakeLifecycleWallet;
/** By address: what a node lacks. Null: it doesn't tell. */
let lags: Map<string, number | null>;
let picks: number;

beforeEach(() => {
  vi.useFakeTimers();
  lags = new Map();
  picks = 0;
  session = new WalletSessionManager();
  monitor = newNodeMonitor(session, {
    // An address without an entry gives null too: such a node is silent, but not behind.
    blocksBehind: async ({ address }) => lags.get(address) ?? null,
    pickAgain: async () => void picks++,
  });
  // The wallet opens after the monitor exists, so the monitor learns of it through the session's
  // listener.
  open();
});
afterEach(() => void vi.useRealTimers());

function open(nodeUrl = own): void {
  wallet = FakeLifecycleWallet.opened(CoinType.ethereum);
  wallet.nodeUrl = nodeUrl;
  session.begin('wallet', wallet);
}

async function after(status: SyncStatus, milliseconds = 0) {
  wallet.emit(status);
  await vi.advanceTimersByTimeAsync(milliseconds);
  return monitor.connection?.state;
}

test('a node is unreachable when passes there have failed, or it has not answered for a while', async () => {
  expect(await after(ConnectingSyncStatus.instance, 6_000)).toBe('unknown');
  // Each poll says anew that the wallet is connecting.
  expect(await after(new ConnectingSyncStatus(), 3_999)).toBe('unknown');
  const since = monitor.connection?.since;
  // 6,000 + 3,999 + 1 makes the 10,000 ms of patience; repeated connecting statuses don't restart
  // the wait.
  expect(await after(new ConnectingSyncStatus(), 1)).toBe('unreachable');
  // The state dates back to the start of the wait, not to the moment when patience ran out.
  expect(monitor.connection?.since).toEqual(since);
  expect(await after(synced, 60_000)).toBe('answering');

  expect(await after(new FailedSyncStatus())).toBe('unreachable');
  expect(await after(ConnectingSyncStatus.instance), 'it is tried again').toBe('unreachable');
  expect(await after(new SyncingSyncStatus({ current: 1, target: 2 }))).toBe('answering');
  expect(await after(new EngineStoppedSyncStatus(), 60_000), 'no node is to blame').toBe('unknown');
});

test('it tells of the node that the wallet has gone to, which begins anew', async () => {
  await after(new FailedSyncStatus());
  wallet.nodeUrl = preset;
  expect(await after(ConnectingSyncStatus.instance, 9_999)).toBe('unknown');
  expect(monitor.connection?.node.url).toBe(preset);
  expect(await after(ConnectingSyncStatus.instance, 1)).toBe('unreachable');
  // A new wallet at the same unreachable node starts from unknown.
  open(preset);
  expect(monitor.connection?.state).toBe('unknown');
  session.lock();
  // The wait begun for the closed wallet must not bring a connection back.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(monitor.connection).toBeNull();
});

test('a node that lacks blocks is behind until it has caught up, and no wallet that has not is told so', async () => {
  lags.set('own.test:8545', 42);
  expect(await after(synced)).toBe('behind');
  expect(monitor.connection?.blocksBehind).toBe(42);
  // The 42 blocks are still recorded, but they count only for a synced wallet.
  expect(await after(new SyncingSyncStatus({ current: 1, target: 2 }))).toBe('answering');
  lags.set('own.test:8545', null);
  // After a lag of 42 the next comparison comes 30 seconds later; its null keeps the 42.
  expect(await after(synced, 30_000), 'it does not tell').toBe('behind');
  lags.set('own.test:8545', 0);
  expect(await after(synced, 30_000)).toBe('answering');
  lags.set('own.test:8545', 11);
  // With no lag the next comparison comes only after 300 seconds.
  expect(await after(synced, 300_000)).toBe('behind');
  wallet.nodeUrl = preset;
  expect(await after(synced), 'another node').toBe('answering');
});

test('a synced wallet whose node fails it once is believed only as long as the node answers others', async () => {
  const fail = async () => {
    wallet.isNodeInDoubt.value = true;
    return after(synced);
  };
  lags.set('own.test:8545', 0);
  expect(await after(synced)).toBe('answering');
  expect(await fail(), 'a chance failure').toBe('answering');
  wallet.isNodeInDoubt.value = false;
  lags.set('own.test:8545', null);
  expect(wallet.calls).toEqual([]);
  void monitor.compareNow();
  expect(await after(synced), 'it is only slow').toBe('answering');
  expect(wallet.calls, 'the wallet has looked itself').toEqual([['syncNow']]);
  expect(await fail()).toBe('unreachable');
  // The end of the doubt is drawn at once, without a new comparison, though the node was silent
  // last time.
  wallet.isNodeInDoubt.value = false;
  expect(monitor.connection?.state).toBe('answering');
  wallet.isNodeInDoubt.value = true;
  await vi.advanceTimersByTimeAsync(0);
  expect(monitor.connection?.state, 'once more').toBe('unreachable');
});

test('a node that lacks blocks is a reason to look for another one', async () => {
  await after(synced);
  expect(picks).toBe(0);
  lags.set('own.test:8545', 42);
  // The first comparison found no lag, so it takes 300 seconds until the next one sees the 42
  // blocks and asks for a pick, once.
  await after(synced, 300_000);
  expect(picks).toBe(1);
});
