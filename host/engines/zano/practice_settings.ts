import type { NodeReach } from '../node_reach';

/**
 * How the practice engine behaves. Only the process that started the host can say so. Calls go by the name of their
 * entry point or, behind the synchronous call, of their method: "ZANO_PlainWallet_open", "run_wallet", "transfer".
 */
export interface PracticeSettings extends NodeReach {
  /** Milliseconds from block to block. */
  readonly blockTime?: number;
  /** Blocks that a wallet scans in a second; with 0 a scan never ends. */
  readonly scanSpeed?: number;
  /** Milliseconds that a call is answered late, after it did its work. Until then the engine is busy with it. */
  readonly delays?: Readonly<Record<string, number>>;
  /** What a call answers without doing its work: the text itself, or a value that becomes JSON. */
  readonly replies?: Readonly<Record<string, unknown>>;
  /** The same, but after its work: a payment was sent, and nobody says so. */
  readonly lostAnswers?: Readonly<Record<string, unknown>>;
  /** The node says that it takes transactions, and loses them. */
  readonly losesTransactions?: boolean;
  /** Members that replace those of the wallet status. */
  readonly status?: Readonly<Record<string, unknown>>;
}
