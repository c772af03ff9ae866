import type { BroadcastAnswer } from './broadcast_answer';

/** 0 transparent, 1 Sapling, 2 Orchard, 3 Ironwood. Sets of pools are bit masks: 1, 2, 4 and 8, or 15 for all. */
export type ZcashPool = 0 | 1 | 2 | 3;

export interface ZcashEngineServerInfo {
  /** "main" on the main network. */
  readonly chainName: string;
  /** The server's own tip. */
  readonly blockHeight: number;
  /** Where the server believes the network to be. */
  readonly estimatedHeight: number;
  readonly consensusBranchId: string;
  readonly vendor: string;
  readonly version: string;
  readonly latencyMs: number;
}

/**
 * What became of opening a database. "wrongPassword" and "damaged" are final: the file will never open with this
 * password, so the caller deletes it and scans anew. All that may pass, such as a full disk or a file in use, is an error.
 */
export type ZcashDatabaseOpening = 'opened' | 'wrongPassword' | 'damaged';

export interface ZcashEngineAccount {
  readonly id: number;
  readonly birthHeight: number;
}

export interface ZcashNewAccount {
  readonly name: string;
  /** BIP39, as `ZcashEngineAccount`'s passphrase. No error may quote a word of either. */
  readonly phrase: string;
  /** Empty for none. */
  readonly passphrase: string;
  /** Of ZIP 32. */
  readonly accountIndex: number;
  /** Nothing below it is scanned. */
  readonly birthHeight: number;
}

export interface ZcashEngineTransaction {
  /** Names it in `transactionDetails`. */
  readonly row: number;
  /** As it is shown: 64 lower-case hexadecimal digits. */
  readonly txid: string;
  /** 0 while it is not mined. */
  readonly height: number;
  /** Of its block, in seconds since the epoch; 0 while it is not mined. */
  readonly time: number;
  /** What the account has more of by it. Negative when it has less, fee included. */
  readonly value: bigint;
  /** Empty when it has none. */
  readonly memo: string;
  /** A step of the way from Orchard to Ironwood. */
  readonly isPoolMigration: boolean;
}

export interface ZcashEngineNote {
  readonly pool: ZcashPool;
  /** 0 while its transaction is not mined. */
  readonly height: number;
  readonly value: bigint;
  /** Kept back for a plan, or for a transaction that may be on its way. */
  readonly isLocked: boolean;
}

interface PoolAmount {
  readonly pool: ZcashPool;
  readonly value: bigint;
}

export interface ZcashTransactionDetails {
  /** The account's notes that it spends. */
  readonly spends: readonly PoolAmount[];
  /** The notes that the account has by it, change included. */
  readonly notes: readonly PoolAmount[];
  /** All outputs whose address is known. Change goes to one of the account's own addresses. */
  readonly outputs: readonly (PoolAmount & { readonly address: string })[];
}

export interface ZcashPayment {
  readonly address: string;
  readonly amount: bigint;
  /** Null for none. At most 512 bytes of UTF-8. */
  readonly memo: string | null;
  /** The pools that may pay. */
  readonly sourcePools: number;
  /** The recipient gets `amount` less the fee. */
  readonly isFeeFromAmount: boolean;
}

export interface ZcashPlan {
  readonly id: number;
  /** The last block that can hold it. */
  readonly expiryHeight: number;
  readonly fee: bigint;
  readonly inputs: readonly PoolAmount[];
  /** The recipient's address stands as it was given. Change stands under another one of the account's own. */
  readonly outputs: readonly (PoolAmount & { readonly address: string })[];
}

/** No server could be reached, or none answered in time. Nothing has left, and no notes are locked. */
export interface ZcashNoServer {
  readonly kind: 'noServer';
  readonly reason: string;
}

export interface ZcashSignedTransaction {
  readonly txid: string;
  readonly raw: Uint8Array;
}

export interface ZcashMigration {
  /** The engine's name for where it is. */
  readonly phase: string;
  /** Notes that are too large to move as they are. */
  readonly notesToSplit: number;
  readonly notesToMove: number;
  readonly amountLeft: bigint;
  /** The share that has moved, from 0 to 1. */
  readonly progress: number;
  readonly detail: string;
}

export type ZcashMigrationAnswer =
  | { readonly kind: 'split' | 'migrate'; readonly fee: bigint }
  | { readonly kind: 'complete' | 'nothingToDo' }
  | ZcashNoServer
  | { readonly kind: 'error'; readonly message: string };

/**
 * What the engine "zcash" is called for. A process has one wallet at most: from `openDatabase` on, calls are about that
 * database, and from `selectAccount` on about that account. All is of the main network.
 *
 * A failure is an error whose message can be shown to people. The words "insufficient", "not enough", "no spendable",
 * "no feasible" and "exceeds" stand in one only when there is too little money. Phrases, passphrases and passwords never
 * stand there.
 *
 * Calls overlap. All that read answer during a scan too, with what has been scanned by then.
 */
export interface ZcashCalls {
  /** The folder for what all wallets share. Comes first, and once; its ".zcash-params" has the Sapling files. */
  initialise(dataFolder: string): void;
  /** Its coins are worth nothing, and real ones are not seen: people are told so where they are shown an address. */
  isPractice(): boolean;
  /** Needs no wallet. */
  serverInfo(url: string, timeoutSeconds: number): ZcashEngineServerInfo;
  /** Whether both Sapling files are there. Needs no wallet, as the next one. */
  hasSaplingParams(): boolean;
  /** Gets them from the engine's own source. Each appears whole: callers who have waited long enough bring it themselves. */
  downloadSaplingParams(): void;

  /** Makes the database when there is none, at exactly this path and encrypted under the password. */
  openDatabase(path: string, password: string): ZcashDatabaseOpening;
  /** Ends what runs on it and saves it. */
  closeDatabase(): void;
  /** Used from the next call on. What runs already stays where it is. */
  setServer(url: string): void;
  accounts(): readonly ZcashEngineAccount[];
  /** Gives its id. */
  createAccount(account: ZcashNewAccount): number;
  selectAccount(id: number): void;
  /** The unified full viewing key, "uview1…". */
  viewingKey(): string;

  /**
   * Scans up to `height` and ends there, or earlier: when it was cancelled or the server ended the stream. It saves as it
   * goes, so the next scan goes on where this one ended, also after a crash.
   *
   * Meanwhile the event "progress" gives the height that has been scanned, or 0 when it only says that work goes on.
   */
  scan(height: number): void;
  /** Ends every scan of this process soon. Does nothing when none runs. */
  cancelScan(): void;
  /** Null before the first scan. */
  scannedHeight(): number | null;
  /** The server's tip. */
  chainHeight(): number;

  /** By pool. Payments that `transactions` lists are deducted, their change included. */
  balance(): readonly bigint[];
  /** Those that are not spent. */
  notes(): readonly ZcashEngineNote[];
  /** In no order that callers may rely on. */
  transactions(): readonly ZcashEngineTransaction[];
  transactionDetails(row: number): ZcashTransactionDetails;
  /** Asks the server for what scanning didn't tell of the account's transactions. */
  fetchTransactionDetails(): void;
  isIronwoodActive(): boolean;

  /** Plans a payment and locks the notes that it spends. Signs and sends nothing. */
  prepare(payment: ZcashPayment): ZcashPlan | ZcashNoServer;
  sign(plan: number): ZcashSignedTransaction;
  /**
   * Sends a signed transaction. Before it leaves, the engine has saved that it may be on its way: from then on its notes
   * are locked by nothing but the transaction itself, until it is mined, refused, known not to have left, or expired.
   * Sending the same bytes again is harmless.
   */
  broadcast(expiryHeight: number, raw: Uint8Array): BroadcastAnswer;
  /**
   * Lists a sent transaction as not mined, until a scan finds it or it expires. `height` is the chain's at that time. One that
   * was refused is on its way all the same, so its notes are locked again.
   */
  storePending(height: number, txid: string): void;
  /** Frees the notes that are still locked for this plan. Does nothing for one that is not known, or may have left. */
  freePlan(plan: number): void;
  /** Frees the notes of all plans, also those of an earlier process. What may have left keeps its notes. */
  unlockNotes(): void;

  /**
   * Watches the mempool until `cancelMempool` or until the server ends it. The event "mempool" tells what it sees, first
   * of all the chain's height: each is a `ZcashMempoolMessage`.
   */
  watchMempool(): void;
  /** Ends `watchMempool` soon. Does nothing when it doesn't run. */
  cancelMempool(): void;

  migration(): ZcashMigration;
  /** Sends the next transaction of the migration. One that may be on its way is never followed by another for its notes. */
  stepMigration(): ZcashMigrationAnswer;
}

/** A new tip, or a transaction that waits to be mined. It can be told of more than once. */
export type ZcashMempoolMessage =
  | { readonly kind: 'height'; readonly height: number }
  | {
      readonly kind: 'transaction';
      readonly txid: string;
      /** What each account of the database has more of by it. Without an entry it is none of that account's. */
      readonly amounts: readonly { readonly account: number; readonly amount: bigint }[];
      /** Notes that it spends are negative. */
      readonly notes: readonly {
        readonly account: number;
        readonly value: bigint;
        readonly memo: string;
      }[];
    };

/** The events of the engine, by name. */
export interface ZcashEvents {
  readonly progress: number;
  readonly mempool: ZcashMempoolMessage;
}
