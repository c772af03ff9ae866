import type { TronAccount } from './tron_account';
import type { TronRpc } from './tron_rpc_client';

/** What a wallet's operations work with. */
export interface TronAccess {
  readonly isClosed: boolean;
  /** Throws unless the wallet is open. */
  account(): TronAccount;
  /** The wallet's node of this moment. Throws while that can't be asked, or is on another chain. */
  rpc(): Promise<TronRpc>;
  /** Looks for another node and gives whether the wallet is at one now. */
  leaveNode(): Promise<boolean>;
}
