// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ConnectivityMonitor, connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import {
  ConnectingSyncStatus,
  FailedSyncStatus,
  SyncedSyncStatus,
  type SyncStatus,
} from '#/core/wallet/sync_status';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { sl } from '#/toolkit/locator';
import { useConnectionTrouble } from './use_connection_trouble';

let connectivity: FakeConnectivity;
beforeEach(() => {
  vi.useFakeTimers();
  connectivity = new FakeConnectivity();
  sl.registerSingleton(connectivityMonitorToken, new ConnectivityMonitor(connectivity));
});
afterEach(() => {
  cleanup();
  sl.reset();
  vi.useRealTimers();
});

const connecting: SyncStatus = new ConnectingSyncStatus();

test('only a wallet that stays without a node, or a phone without a network, has something to explain', async () => {
  const { result, rerender } = renderHook((status: SyncStatus) => useConnectionTrouble(status), {
    initialProps: connecting,
  });
  const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
  await pass(6_000);
  // Each poll says anew that the wallet is connecting.
  rerender(new ConnectingSyncStatus());
  await pass(3_900);
  expect(result.current).toBeNull();
  await pass(200);
  expect(result.current).toBe('unreachable');

  rerender(SyncedSyncStatus.instance);
  expect(result.current).toBeNull();
  rerender(new FailedSyncStatus());
  expect(result.current).toBe('unreachable');
  connectivity.change('none');
  await pass(2_000);
  expect(result.current).toBe('offline');
});
