import { useEffect, useState } from 'react';
import { connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import {
  ConnectingSyncStatus,
  FailedSyncStatus,
  NotConnectedSyncStatus,
  type SyncStatus,
} from '#/core/wallet/sync_status';
import { sl } from '#/toolkit/locator';
import { startTimer } from '#/toolkit/timers';
import { useListenable } from '#/toolkit/use_listenable';

/**
 * - offline: the device has no network
 * - unreachable: no node of the chain answers
 */
export type ConnectionTrouble = 'offline' | 'unreachable';

/** Longer than any node that works takes to answer. */
const patienceMs = 10_000;

/** What keeps the wallet from hearing of anything new. */
export function useConnectionTrouble(status: SyncStatus): ConnectionTrouble | null {
  const isOffline = useListenable(sl.get(connectivityMonitorToken), (monitor) => monitor.isOffline);
  const isConnecting = status instanceof ConnectingSyncStatus || status instanceof NotConnectedSyncStatus;
  const [isOverdue, setOverdue] = useState(false);
  useEffect(() => {
    if (isConnecting) {
      const cancel = startTimer(patienceMs, () => setOverdue(true));
      return () => {
        cancel();
        setOverdue(false);
      };
    }
  }, [isConnecting]);
  if (isOffline) {
    return 'offline';
  }
  return isOverdue || status instanceof FailedSyncStatus ? 'unreachable' : null;
}
