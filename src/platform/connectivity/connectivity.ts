import type { Cancel } from '#/toolkit/cancel';

export type ConnectivityKind = 'none' | 'mobile' | 'wifi' | 'ethernet' | 'vpn' | 'other';

export interface Connectivity {
  /** The networks in use now; `['none']` without any. */
  check(): Promise<ConnectivityKind[]>;
  /**
   * Tells the networks in use now, then each reading that differs from the one before, those of `check` included.
   * `onError` hears once of readings that fail.
   */
  onChange(listener: (kinds: ConnectivityKind[]) => void, onError?: (error: unknown) => void): Cancel;
}
