import { useState } from 'react';
import { connectivityMonitorToken } from '#/core/network/connectivity_monitor';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';

export interface Connection {
  readonly isOffline: boolean;
  /** The user wants to know, and the device is being asked. */
  readonly isRetrying: boolean;
  readonly retry: () => void;
}

/** Whether the device is online. All screens hear it from the same monitor, which asks the device. */
export function useConnection(): Connection {
  const monitor = sl.get(connectivityMonitorToken);
  const isOffline = useListenable(monitor, ({ isOffline }) => isOffline);
  const [isRetrying, setRetrying] = useState(false);
  const retry = async () => {
    setRetrying(true);
    await monitor.recheckForUser();
    setRetrying(false);
  };
  return { isOffline, isRetrying, retry: () => void retry() };
}
