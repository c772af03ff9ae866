import type { FeedPage } from '../../history/feed_buffer';

/** A transaction of an account, its own or of somebody else who paid it. Addresses are in base58, amounts in sun. */
export interface TronTxRecord {
  readonly txId: string;
  /** Of its contract: "TransferContract", "TriggerSmartContract" and many more. */
  readonly type: string;
  /** Who signed it. */
  readonly owner: string;
  /** Who gets the TRX of a transfer. */
  readonly to: string | null;
  /** What was transferred, or sent along with a call. */
  readonly amount: bigint;
  readonly fee: bigint;
  readonly blockNumber: number;
  readonly timestampMs: number;
  readonly isSuccess: boolean;
  /** What contracts paid out on its way, by recipient. */
  readonly internalIn: ReadonlyMap<string, bigint>;
}

/** An event of a token in which the account has part. */
export interface TronTokenTransferRecord {
  readonly txId: string;
  /** Of the token. */
  readonly contract: string;
  /** "Transfer" or "Approval". */
  readonly type: string;
  readonly from: string;
  readonly to: string;
  readonly value: bigint;
  readonly timestampMs: number;
  readonly symbol: string | null;
  readonly decimals: number | null;
}

export interface TronHistorySource {
  /** Without a cursor, the newest page. */
  transactions(address: string, cursor?: string | null): Promise<FeedPage<TronTxRecord>>;
  tokenTransfers(address: string, cursor?: string | null): Promise<FeedPage<TronTokenTransferRecord>>;
}
