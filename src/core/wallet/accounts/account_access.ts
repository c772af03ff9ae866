/** What the operations of a wallet with one account work with. */
export interface AccountAccess<Account, Rpc> {
  readonly isClosed: boolean;
  /** Throws unless the wallet is open. */
  account(): Account;
  /** The wallet's node of this moment. Throws while that can't be asked, or is on another chain. */
  rpc(): Promise<Rpc>;
  /** Looks for another node and gives whether the wallet is at one now. */
  leaveNode(): Promise<boolean>;
}
