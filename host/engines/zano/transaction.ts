export interface Amount {
  readonly assetId: string;
  readonly amount: bigint;
}

export interface Output extends Amount {
  /** Address. */
  readonly owner: string;
}

/** An amount that its owner spends whole or not at all. */
export interface Coin extends Output {
  readonly id: string;
}

interface TransactionDetails {
  /** In ZANO. What goes in beyond the fee and what comes out is burned. */
  readonly fee: bigint;
  /** Who pays the fee; null for coins that the practice command made out of nothing. */
  readonly payer: string | null;
  readonly comment: string;
  readonly paymentId: string;
  /** Whether the receivers learn who paid. */
  readonly showsPayer: boolean;
  /** Whether the payer's own history names the receivers. */
  readonly showsReceivers: boolean;
  /** The alias that is registered for the payer. */
  readonly alias: string | null;
}

/** What a wallet asks the ledger to write. */
export interface TransactionRequest extends Partial<TransactionDetails> {
  /** Ids of coins. */
  readonly inputs: readonly string[];
  readonly outputs: readonly Output[];
}

export interface Transaction extends TransactionDetails {
  readonly id: string;
  readonly time: Date;
  /** Of the block that has it, or that will have it next. */
  readonly height: number;
  readonly inputs: readonly Coin[];
  readonly outputs: readonly Coin[];
  readonly size: number;
}
