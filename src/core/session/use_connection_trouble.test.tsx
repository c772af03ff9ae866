// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { sl } from '#/toolkit/locator';
import { CoinType } from '../coins/coin_type';
import { ConnectivityMonitor, connectivityMonitorToken } from '../network/connectivity_monitor';
import { FailedSyncStatus, SyncedSyncStatus } from '../wallet/sync_status';
import { FakeLifecycleWallet } from '../wallet/testing/fake_lifecycle_wallet';
import { nodeMonitorToken } from './node_monitor';
import { newNodeMonitor } from './testing/new_node_monitor';
import { useConnectionTrouble } from './use_connection_trouble';
import { WalletSessionManager } from './wallet_session_manager';

const connectivity = new FakeConnectivity();
const wallet = FakeLifecycleWallet.opened(CoinType.zano);
// Fake timers come first, so that whatever the monitors schedule from here on is moved by the
// test's clock. The wallet is open before the node monitor is made for its session.
beforeEach(() => {
  vi.useFakeTimers();
  const session = new WalletSessionManager();
  session.begin('wallet', wallet);
  sl.registerSingleton(connectivityMonitorToken, new ConnectivityMonitor(connectivity));
  sl.registerSingleton(nodeMonitorToken, newNodeMonitor(session));
});
// The hook is unmounted while its services are still registered and the timers still fake; only
// then are both taken away.
afterEach(() => {
  cleanup();
  sl.reset();
  vi.useRealTimers();
});

test('nodes that fail are told, unless the phone itself has no network', async () => {
  const { result } = renderHook(useConnectionTrouble);
  // Returns what the hook gives two seconds after the change. `act` lets React apply the updates
  // of that time before the result is read.
  const after = async (change: () => void) => {
    change();
    await act(() => vi.advanceTimersByTimeAsync(2_000));
    return result.current;
  };
  // The steps build on each other. At the last one the sync status is still the failed one, so
  // 'offline' shows that the missing network outranks the unreachable node.
  expect(await after(() => wallet.emit(SyncedSyncStatus.instance))).toBeNull();
  expect(await after(() => wallet.emit(new FailedSyncStatus()))).toBe('unreachable');
  expect(await after(() => connectivity.change('none'))).toBe('offline');
});
