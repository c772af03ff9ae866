import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import type { NodeSelectionSource } from '../nodes/node_choices';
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
let source: NodeSelectionSource;
let picks: number;

beforeEach(() => {
  vi.useFakeTimers();
  lags = new Map();
  source = 'manual';
  picks = 0;
  session = new WalletSessionManager();
  monitor = newNodeMonitor(session, {
    blocksBehind: async ({ address }) => lags.get(address) ?? null,
    selectionSource: () => source,
    selectAutomaticMode: async () => void picks++,
  });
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
  expect(await after(new ConnectingSyncStatus(), 1)).toBe('unreachable');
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
  open(preset);
  expect(monitor.connection?.state).toBe('unknown');
  session.lock();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(monitor.connection).toBeNull();
});

test('a node that lacks blocks is behind until it has caught up, and no wallet that has not is told so', async () => {
  lags.set('own.test:8545', 42);
  expect(await after(synced)).toBe('behind');
  expect(monitor.connection?.blocksBehind).toBe(42);
  expect(await after(new SyncingSyncStatus({ current: 1, target: 2 }))).toBe('answering');
  lags.set('own.test:8545', null);
  expect(await after(synced, 30_000), 'it does not tell').toBe('behind');
  lags.set('own.test:8545', 0);
  expect(await after(synced, 30_000)).toBe('answering');
  lags.set('own.test:8545', 11);
  expect(await after(synced, 300_000)).toBe('behind');
  wallet.nodeUrl = preset;
  expect(await after(synced), 'another node').toBe('answering');
});

test.each([
  ['manual', 0],
  ['auto', 1],
] as const)('in %s mode a node that lacks blocks leads to %i new choices', async (mode, expected) => {
  source = mode;
  lags.set('own.test:8545', 42);
  await after(synced);
  expect(picks).toBe(expected);
});
