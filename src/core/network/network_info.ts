/*
 * Turns the platform's list of connection kinds into two answers: whether there is a network, and
 * whether it is mobile data alone. The two methods ask the platform anew at each call, while the
 * stream follows its changes.
 */
import type { Connectivity, ConnectivityKind } from '#/platform/connectivity/connectivity';
import { token } from '#/toolkit/locator';
import type { Stream } from '#/toolkit/stream';
import { isOnline } from './is_online';

export interface NetworkInfo {
  isConnected(): Promise<boolean>;
  isCellularOnly(): Promise<boolean>;
  /** Tells how it is now, then each change. */
  readonly cellularOnlyChanges: Stream<boolean>;
}

export const networkInfoToken = token<NetworkInfo>('NetworkInfo');

export class NetworkInfoImpl implements NetworkInfo {
  readonly #connectivity: Connectivity;

  constructor(connectivity: Connectivity) {
    this.#connectivity = connectivity;
  }

  async isConnected(): Promise<boolean> {
    return isOnline(await this.#connectivity.check());
  }

  async isCellularOnly(): Promise<boolean> {
    return cellularOnly(await this.#connectivity.check());
  }

  readonly cellularOnlyChanges: Stream<boolean> = {
    listen: (onValue) => {
      // Kept for each listener apart. Null equals neither answer, so the first value is passed on
      // whatever it is.
      let last: boolean | null = null;
      return this.#connectivity.onChange((kinds) => {
        const now = cellularOnly(kinds);
        if (now !== last) {
          last = now;
          onValue(now);
        }
      });
    },
  };
}

function cellularOnly(kinds: readonly ConnectivityKind[]): boolean {
  // Other kinds are ignored: mobile with a VPN is still mobile only.
  return kinds.includes('mobile') && !kinds.includes('wifi') && !kinds.includes('ethernet');
}
