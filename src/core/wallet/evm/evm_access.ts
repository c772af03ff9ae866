import type { EvmAccount } from './evm_account';
import type { EvmRpc } from './evm_rpc_client';

/** What a wallet's operations work with. */
export interface EvmAccess {
  readonly isClosed: boolean;
  /** Throws unless the wallet is open. */
  account(): EvmAccount;
  /** The wallet's node of this moment. Throws while that can't be asked, or is on another chain. */
  rpc(): Promise<EvmRpc>;
  /** Looks for another node and gives whether the wallet is at one now. */
  leaveNode(): Promise<boolean>;
}
