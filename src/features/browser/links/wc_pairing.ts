import type { WcPairingUri } from '#/core/wallet_connect/wc_pairing_uri';
import { WcPairingException } from './wc_pairing_exception';

/** Connects web apps that run outside of the app's own browser. */
export interface WcPairing {
  /** Fails with a `WcPairingException`. */
  pair(uri: WcPairingUri, options: { readonly byLink: boolean }): Promise<void>;
  /** Whether a pairing with this topic still waits for its web app. */
  pairingInUse(topic: string): boolean;
}

/** As long as `walletConnectAvailable` says no. */
export const noPairing: WcPairing = {
  async pair() {
    throw new WcPairingException('unavailable');
  },
  pairingInUse: () => false,
};
