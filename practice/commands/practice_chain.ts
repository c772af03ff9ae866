import type { ContractChain } from '../services/contract_chain';
import type { ReceivedPayment } from '../services/paying_chain';

export interface PracticeOrder {
  readonly address: string;
  /** In whole units. */
  readonly amount: string;
  /** The rest of the command: a ticker, a comment, whatever the chain knows. */
  readonly details: readonly string[];
}

export interface PracticePayment {
  readonly ticker: string;
  /** Of the transaction. */
  readonly txId: string;
}

/** What `npm run practice` can do with one chain. It throws an `EngineRefusal` with words for the person at it. */
export interface PracticeChain {
  /** The command finds the chain by the address. */
  knows(address: string): boolean;
  /** Makes coins out of nothing, which can be spent at once. */
  fund(order: PracticeOrder): Promise<PracticePayment>;
  /** Pays as a stranger does: the payment waits for the next block. */
  pay(order: PracticeOrder): Promise<PracticePayment>;
  /** What has come to an address, the oldest first. Nothing where only the owner's keys tell it. */
  received(address: string): Promise<readonly ReceivedPayment[]>;
  /** Where there are some. */
  readonly contracts?: ContractChain;
  /** Runs a node for the app until the process ends. */
  serve(port?: number): Promise<void>;
}
