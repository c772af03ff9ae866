import type { BroadcastAnswer } from './broadcast_answer';

/**
 * What costs money, with the member of its answer that names the transaction. Each builds, signs and sends in one step
 * when it is called by itself. The app does that never: it takes the steps below, so that it knows what it sent.
 */
export const zanoSpendingMethods = {
  transfer: 'tx_hash',
  register_alias: 'tx_id',
  burn_asset: 'tx_id',
  ionic_swap_accept_proposal: 'result_tx_id',
} as const;

export type ZanoSpendingMethod = keyof typeof zanoSpendingMethods;

export interface ZanoSignedTransaction {
  readonly tx_id: string;
  /** All that the network needs, in hexadecimal digits. The same bytes always have the same id. */
  readonly tx_blob: string;
  /** In atomic units of ZANO. */
  readonly fee: bigint;
}

/**
 * - none: in no block and not waiting for one, as far as the engine knows; it can still get into one
 * - pool: it waits for a block
 * - block: `height` has it
 * - void: it can't arrive any more, because a coin of it was spent otherwise, its alias is taken, or the network's rules
 *   exclude it, in a block that nobody undoes. An engine that doesn't know the latest blocks says "none". The app believes
 *   this alone: what nodes refuse stays under way.
 */
export interface ZanoTransactionState {
  readonly tx_id: string;
  readonly state: 'none' | 'pool' | 'block' | 'void';
  /** 0 for one that is in no block. */
  readonly height: number;
}

export interface ZanoTransactionStates {
  /** The latest block that the wallet knows. */
  readonly height: number;
  /** In the order of the question. */
  readonly transactions: readonly ZanoTransactionState[];
}

/**
 * The methods of the engine "zano" by which the app pays. Like all methods of a wallet they are reached through the
 * synchronous call "invoke", with a JSON object of these members, and answer with `{"result": …}` or `{"error": …}`.
 *
 * The engine keeps back the coins of each transaction that it has built or was given: no other one spends them. What was
 * given to `send_transaction` or `keep_transactions` counts in balances and in the history like one that waits for a
 * block, also when the network doesn't have it. All of that may be forgotten when the wallet is closed.
 */
export interface ZanoPaymentMethods {
  /** Builds and signs what the method with these params would send, but sends nothing. An error leaves nothing behind. */
  build_transaction(params: {
    readonly method: ZanoSpendingMethod;
    readonly params: Readonly<Record<string, unknown>>;
  }): ZanoSignedTransaction;
  /**
   * Sends these very bytes. It can be asked again at any time, also of an engine that was started anew. `within_ms`: an
   * engine that was busy for longer, or slept with its device, answers "unsent". Left out: it is never too late.
   */
  send_transaction(params: { readonly tx_blob: string; readonly within_ms?: number }): BroadcastAnswer;
  /**
   * Keeps back the coins of these transactions, and frees those of all others that are in no block. Gives their ids,
   * without those of bytes that are no transaction of this wallet. What is built next spends a coin of each that was given
   * up: then it can't arrive beside that, also when a node still has it.
   */
  keep_transactions(params: {
    readonly tx_blobs: readonly string[];
    readonly given_up_blobs: readonly string[];
  }): { readonly tx_ids: readonly string[] };
  /** Of transactions that the engine has built or was given since the wallet was opened. */
  get_transaction_states(params: { readonly tx_ids: readonly string[] }): ZanoTransactionStates;
}
