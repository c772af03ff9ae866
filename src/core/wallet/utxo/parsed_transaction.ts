export interface TransactionOutput {
  /** In satoshis. */
  readonly value: bigint;
  /** What locks it, in hexadecimal. */
  readonly script: string;
  /** It carries tokens of Bitcoin Cash, which a payment would destroy. */
  readonly hasTokens: boolean;
}

/** What the ledger needs of a transaction. */
export interface ParsedTransaction {
  /** The outputs that it spends, each as `outpoint` writes it. None for the one that pays a block's miner. */
  readonly inputs: readonly string[];
  readonly outputs: readonly TransactionOutput[];
}

export function outpoint(txid: string, index: number): string {
  return `${txid}:${index}`;
}
