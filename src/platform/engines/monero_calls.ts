/** One transaction of a Monero wallet. */
export interface MoneroTxRow {
  readonly hash: string;
  /** Atomic units, as all amounts. */
  readonly amount: bigint;
  readonly incoming: boolean;
  readonly confirmations: number;
  /** Seconds since the epoch. */
  readonly timestamp: number;
}

/**
 * What the engine "monero" is called for. Wallets and built transactions are named by numbers. A failure is no error
 * but a status other than 0 with a text, or `false`; a call that has no text to give answers ''.
 *
 * Of a wallet that could not be created, recovered or opened there is a number too: it tells why, until it is closed.
 * All wallets are of account 0 on the main network.
 */
export interface MoneroCalls {
  /** The last error that belongs to no wallet. */
  walletManagerError(): string;
  createWallet(path: string, password: string): number;
  /** `seedOffset` is the phrase's own passphrase; empty when it has none. */
  recoveryWallet(
    path: string,
    password: string,
    seed: string,
    restoreHeight: number,
    seedOffset: string,
  ): number;
  openWallet(path: string, password: string): number;
  /** Frees it without saving. */
  closeWallet(wallet: number): boolean;
  addressValid(address: string): boolean;

  /** `address` is "host:port". */
  init(wallet: number, address: string): boolean;
  connectToDaemon(wallet: number): boolean;
  /** 1 when connected. */
  connected(wallet: number): number;
  startRefresh(wallet: number): void;
  pauseRefresh(wallet: number): void;
  /** Breaks off a refresh that is running and leaves the daemon, so that the wallet can be closed soon. */
  stop(wallet: number): void;
  rescanBlockchainAsync(wallet: number): void;
  /** Writes the wallet's files, unless they were deleted meanwhile. */
  store(wallet: number): boolean;
  status(wallet: number): number;
  errorString(wallet: number): string;

  synchronized(wallet: number): boolean;
  /** How far the wallet has scanned. */
  blockChainHeight(wallet: number): number;
  /** 0 without a daemon. */
  daemonBlockChainHeight(wallet: number): number;
  getRefreshFromBlockHeight(wallet: number): number;
  setRefreshFromBlockHeight(wallet: number, height: number): void;

  address(wallet: number): string;
  balance(wallet: number): bigint;
  unlockedBalance(wallet: number): bigint;
  /** Read anew, in no order that callers may rely on. */
  history(wallet: number): readonly MoneroTxRow[];
  seed(wallet: number, seedOffset: string): string;
  watchOnly(wallet: number): boolean;
  secretViewKey(wallet: number): string;
  publicViewKey(wallet: number): string;
  secretSpendKey(wallet: number): string;
  publicSpendKey(wallet: number): string;

  /** Builds and signs, but sends nothing. The amount 0 sends all there is. */
  createTransaction(wallet: number, amount: bigint, address: string): number;
  pendingStatus(pending: number): number;
  pendingError(pending: number): string;
  pendingAmount(pending: number): bigint;
  pendingFee(pending: number): bigint;
  pendingTxid(pending: number): string;
  /** Sends it. When nobody knows whether it was sent, the error says "timed out". */
  pendingCommit(pending: number): boolean;
  /** Frees one that is not to be sent. */
  pendingDiscard(pending: number): void;
}
