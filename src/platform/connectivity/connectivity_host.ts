import type { ConnectivityKind } from './connectivity';

export interface ConnectivityHost {
  check(): Promise<ConnectivityKind[]>;
}
