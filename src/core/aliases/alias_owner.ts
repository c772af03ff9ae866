import { WalletException } from '../error/exceptions';
import type { ActiveWalletStore } from '../registry/active_wallet_store';
import type { WalletSessionManager } from '../session/wallet_session_manager';

/** The wallet that a request is about. */
export interface AliasOwner {
  readonly walletId: string | null;
  readonly readAddress: () => Promise<string>;
  /** Ask after every wait: what belongs to this wallet must not be written under the next. */
  readonly isStillOpen: () => boolean;
}

export function openAliasOwner(session: WalletSessionManager, activeWallet: ActiveWalletStore): AliasOwner {
  const { wallet, generation } = session;
  return {
    // The active wallet follows the open one only a moment later.
    walletId: session.walletId ?? activeWallet.activeWalletId,
    readAddress: async () => {
      if (!wallet) {
        throw new WalletException('No active wallet session');
      }
      return wallet.getAddress();
    },
    isStillOpen: () => session.generation === generation,
  };
}
