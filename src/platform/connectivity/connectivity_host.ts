import type { ConnectivityKind } from './connectivity';

export interface ConnectivityHost {
  check(): Promise<ConnectivityKind[]>;
  /** From now on the host tells each change with "connectivity.changed". */
  watch(): Promise<void>;
}

export interface ConnectivityHostEvents {
  'connectivity.changed': [kinds: ConnectivityKind[]];
}
