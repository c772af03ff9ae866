/** Where a wallet is in its life. Whoever waited for something looks again. */
export interface WalletLife {
  /** The engine holds the wallet. */
  readonly isOpen: boolean;
  /** Its end has begun, and it is never used again. */
  readonly isClosed: boolean;
}
