import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '../coins/coin_type';
import {
  ConnectingSyncStatus,
  EngineStoppedSyncStatus,
  FailedSyncStatus,
  SyncedSyncStatus,
  type SyncStatus,
} from '../wallet/sync_status';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { NodeMonitor } from './node_monitor';
import { WalletSessionManager } from './wallet_session_manager';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a network is out of reach when its nodes have failed, or none has answered the open wallet for a while', async () => {
  const session = new WalletSessionManager();
  const monitor = new NodeMonitor(session);
  const open = () => {
    const wallet = FakeLifecycleWallet.opened(CoinType.zano);
    session.begin('wallet', wallet);
    return wallet;
  };
  let wallet = open();
  const after = async (status: SyncStatus, milliseconds: number) => {
    wallet.emit(status);
    await vi.advanceTimersByTimeAsync(milliseconds);
    return monitor.isUnreachable;
  };
  expect(await after(ConnectingSyncStatus.instance, 6_000)).toBe(false);
  // Each poll says anew that the wallet is connecting.
  expect(await after(new ConnectingSyncStatus(), 3_999)).toBe(false);
  expect(await after(new ConnectingSyncStatus(), 1)).toBe(true);
  expect(await after(SyncedSyncStatus.instance, 60_000)).toBe(false);

  expect(await after(new FailedSyncStatus(), 0)).toBe(true);
  expect(await after(ConnectingSyncStatus.instance, 9_999), 'another node').toBe(false);
  expect(await after(new EngineStoppedSyncStatus(), 60_000), 'no node is to blame').toBe(false);

  expect(await after(ConnectingSyncStatus.instance, 10_000)).toBe(true);
  wallet = open();
  expect(monitor.isUnreachable).toBe(false);
  session.lock();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(monitor.isUnreachable).toBe(false);
});
