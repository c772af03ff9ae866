/** A transaction of an account, or a payment that a contract made within one. */
export interface EthTxRecord {
  readonly hash: string;
  readonly from: string;
  readonly to: string;
  /** In wei. */
  readonly value: bigint;
  readonly fee: bigint | null;
  readonly timestamp: Date;
  readonly confirmations: number;
  readonly failed: boolean;
  /** The call data. */
  readonly input: string;
  readonly blockNumber: number | null;
}

/** One transfer of an ERC-20 token. */
export interface EthTokenTxRecord {
  readonly hash: string;
  readonly from: string;
  readonly to: string;
  /** In small letters. */
  readonly contract: string;
  readonly value: bigint;
  readonly symbol: string | null;
  readonly decimals: number | null;
  /** Of the transaction around it, in wei. */
  readonly fee: bigint | null;
  readonly timestamp: Date;
  readonly confirmations: number;
  readonly blockNumber: number | null;
}

export interface EthRecordPage<Record> {
  readonly records: readonly Record[];
  /** As many as fit on it came, so there may be older ones. */
  readonly isFull: boolean;
}
