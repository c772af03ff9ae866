/** A transfer as the wallet's history has it. */
export interface KnownTransfer {
  readonly hash: string;
  /** Nothing for a payment to oneself. */
  readonly amount: bigint;
  readonly fee: bigint;
  readonly incoming: boolean;
  /** Null until a block has it. */
  readonly height: number | null;
  /** Seconds since the epoch. */
  readonly timestamp: number;
}

/** What is told of a wallet while its own thread is at work, which may take seconds. */
export interface KnownWallet {
  /** How many blocks it has scanned or left out. */
  readonly height: number;
  readonly refreshFrom: number;
  readonly synchronized: boolean;
  readonly balance: bigint;
  readonly unlockedBalance: bigint;
  readonly transfers: readonly KnownTransfer[];
  /** The same as `height`, but for `transfers` and `displaced`, which a long scan tells later. */
  readonly historyHeight: number;
  /** Payments under way that can't arrive any more: a block has another transaction with a coin of theirs. */
  readonly displaced: readonly string[];
  /** Why the last refresh or save failed; empty when it did not. */
  readonly error: string;
}

export interface WalletKeys {
  readonly address: string;
  readonly seed: string;
  readonly watchOnly: boolean;
  readonly secretViewKey: string;
  readonly publicViewKey: string;
  readonly secretSpendKey: string;
  readonly publicSpendKey: string;
}
