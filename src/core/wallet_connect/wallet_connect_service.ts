import type { AppPreferences } from '../preferences/stored_keys';
import type { WalletConnections } from './wallet_connections';
import { WcSessionBindings } from './wc_session_bindings';

interface WalletConnectParts {
  readonly preferences: AppPreferences;
  readonly hasWallets: () => boolean;
  readonly isDecoy: () => boolean;
}

/** This version opens no sessions. It keeps tidy what earlier ones have stored. */
export class WalletConnectService implements WalletConnections {
  readonly #parts: WalletConnectParts;
  readonly #bindings: WcSessionBindings;

  constructor(parts: WalletConnectParts) {
    this.#parts = parts;
    this.#bindings = new WcSessionBindings(parts.preferences);
  }

  async forgetWallet(walletId: string): Promise<void> {
    const { hasWallets, isDecoy, preferences } = this.#parts;
    if (hasWallets()) {
      const topics = this.#bindings.topicsForWallet(walletId);
      await Promise.all(topics.map((topic) => this.#bindings.remove(topic)));
      return;
    }
    await Promise.all([
      this.#bindings.clear(),
      // The device's, not a decoy's.
      isDecoy() || preferences.remove('walletconnect_started_v1'),
    ]);
  }

  /** What is stored belongs to its profile and stays there. */
  async resetForProfile(): Promise<void> {}
}
