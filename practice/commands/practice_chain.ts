export interface PracticeOrder {
  readonly address: string;
  /** In whole units. */
  readonly amount: string;
  /** The rest of the command: a ticker, a comment, whatever the chain knows. */
  readonly details: readonly string[];
}

/** What `npm run practice` can do with one chain. It throws an `EngineRefusal` with words for the person at it. */
export interface PracticeChain {
  /** The command finds the chain by the address. */
  knows(address: string): boolean;
  /** Makes coins out of nothing, which can be spent at once. Gives their ticker. */
  fund(order: PracticeOrder): Promise<string>;
  /** Pays as a stranger does: the payment waits for the next block. Gives the ticker. */
  pay(order: PracticeOrder): Promise<string>;
  /** Runs a node for the app until the process ends. */
  serve(port?: number): Promise<void>;
}
