import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';
import { connectivityMonitorToken } from '../network/connectivity_monitor';
import { nodeMonitorToken } from './node_monitor';

/**
 * - offline: the device has no network
 * - unreachable: no node of the chain answers
 */
export type ConnectionTrouble = 'offline' | 'unreachable';

/** What keeps the open wallet from hearing of anything new. */
export function useConnectionTrouble(): ConnectionTrouble | null {
  const isOffline = useListenable(sl.get(connectivityMonitorToken), (monitor) => monitor.isOffline);
  const isUnreachable = useListenable(sl.get(nodeMonitorToken), (monitor) => monitor.isUnreachable);
  if (isOffline) {
    return 'offline';
  }
  return isUnreachable ? 'unreachable' : null;
}
