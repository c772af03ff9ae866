/** One transaction of a Monero wallet. */
export interface MoneroTxRow {
  readonly hash: string;
  /** Atomic units, as all amounts. Nothing for a payment to oneself. */
  readonly amount: bigint;
  readonly fee: bigint;
  readonly incoming: boolean;
  readonly confirmations: number;
  /** Seconds since the epoch. */
  readonly timestamp: number;
}

/** What became of a payment that was handed to the daemon. */
export interface MoneroSending {
  /**
   * - accepted: the network has all of it
   * - refused: the daemon doesn't take it, and has none of it
   * - unsent: the daemon was out of reach
   * - unknown: it may have left, in whole or in part
   */
  readonly outcome: 'accepted' | 'refused' | 'unsent' | 'unknown';
  /** Empty when accepted. */
  readonly reason: string;
}

export interface MoneroTxState {
  /** Of the block that has it, or null. */
  readonly height: number | null;
  /** The network has it, also while it waits for a block. */
  readonly isThere: boolean;
  /** A block has another transaction with a coin of this one, so it can't arrive any more. Only for those of `keepCoins`. */
  readonly isDisplaced: boolean;
}

/** Of some transactions, as far as the wallet has scanned. */
export interface MoneroTxStates {
  /** How many blocks that is. */
  readonly height: number;
  /** The network has no more. */
  readonly isSynchronized: boolean;
  readonly states: readonly MoneroTxState[];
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
  /** With many coins it takes several transactions, whose ids have ";" between them. */
  pendingTxid(pending: number): string;
  /** All that it takes to send it, also after a restart. It tells what was paid, so it must not lie in the clear. */
  pendingBytes(pending: number): string;
  /** Frees one that nobody sends any more. */
  pendingDiscard(pending: number): void;

  /**
   * Hands over whatever the network lacks of a payment, always as the same bytes: it can't pay twice. `isAgain`: nobody
   * waits for it, and it soon comes again.
   */
  send(wallet: number, bytes: string, isAgain: boolean): MoneroSending;
  /**
   * The payments that are under way. Nothing else is built from their coins, and the balance is the one after them. Those
   * of an earlier call that are not among them are let go. To be told each time that the wallet was opened.
   *
   * `givenUp`: those that nobody has or wants any more. What is built next takes a coin of each, as far as the library lets
   * that happen, so that none arrives beside it.
   */
  keepCoins(wallet: number, payments: readonly string[], givenUp: readonly string[]): void;
  txStates(wallet: number, txIds: readonly string[]): MoneroTxStates;
}
