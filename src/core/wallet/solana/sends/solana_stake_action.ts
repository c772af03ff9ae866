/** Opens a stake account and delegates it to a validator. */
export interface SolanaStakeOpening {
  readonly kind: 'stake';
  readonly address: string;
  /** Which of the wallet's stake addresses it is. */
  readonly number: number;
  /** What is staked, and the account's deposit. */
  readonly lamports: bigint;
  readonly vote: string;
  /** Somebody has sent SOL to the address, so that the account can't be created in one step. */
  readonly funded: boolean;
  /** The least that the network lets anyone stake. */
  readonly minimum: bigint;
}

/** The stake stops earning, and can be taken back when the epoch ends. */
interface SolanaStakeStop {
  readonly kind: 'unstake';
  readonly address: string;
}

/** Takes back all that lies at the address. */
interface SolanaStakeReturn {
  readonly kind: 'withdraw';
  readonly address: string;
  readonly lamports: bigint;
}

/** What a transaction does with a stake account. */
export type SolanaStakeAction = SolanaStakeOpening | SolanaStakeStop | SolanaStakeReturn;
