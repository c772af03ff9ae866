import { ChangeNotifier } from '#/toolkit/change_notifier';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { WcPairingException } from './wc_pairing_exception';
import type { WcPairingUri } from './wc_pairing_uri';
import { WcSessionBindings } from './wc_session_bindings';

interface WalletConnectParts {
  readonly preferences: AppPreferences;
  readonly hasWallets: () => boolean;
  readonly isDecoy: () => boolean;
}

export const walletConnectServiceToken = boundServiceToken<WalletConnectService>('WalletConnectService');

/** A web app outside of the app's own browser that is connected. */
export interface WcSessionEntry {
  readonly topic: string;
  /** As the web app calls itself. */
  readonly name: string;
  readonly url: string;
}

/** A web app asks to be connected. */
interface WcProposal {
  readonly pairingTopic: string;
}

/** A connected web app asks for something. */
interface WcRequest {
  readonly sessionTopic: string;
}

/** This version opens no sessions. It keeps tidy what earlier ones have stored. */
export class WalletConnectService extends ChangeNotifier implements ProfileBound {
  readonly openWalletSessions: readonly WcSessionEntry[] = [];
  readonly pendingProposals: readonly WcProposal[] = [];
  readonly waitingRequests: readonly WcRequest[] = [];

  readonly #parts: WalletConnectParts;
  readonly #bindings: WcSessionBindings;

  constructor(parts: WalletConnectParts) {
    super();
    this.#parts = parts;
    this.#bindings = new WcSessionBindings(parts.preferences);
  }

  /** Fails with a `WcPairingException`. */
  async pair(_uri: WcPairingUri, _options: { readonly byLink: boolean }): Promise<void> {
    throw new WcPairingException('unavailable');
  }

  /** Whether a pairing with this topic still waits for its web app. */
  pairingInUse(topic: string): boolean {
    return this.pendingProposals.some(({ pairingTopic }) => pairingTopic === topic);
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
  async resetForProfile(): Promise<void> {
    this.notifyListeners();
  }
}
