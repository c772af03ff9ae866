import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';

/** What deleting a wallet needs of the connections to websites. */
export interface WalletConnections extends ProfileBound {
  forgetWallet(walletId: string): Promise<void>;
}

export const walletConnectionsToken = boundServiceToken<WalletConnections>('WalletConnectService');
