import type { SolanaEpochRead } from './solana_epoch_read';
import type { SolanaPendingSend } from './solana_pending_send';
import type { SolanaStakeAccount } from './solana_stake_account';
import type { SolanaTokenAccount } from './solana_token_account';
import type { SolanaTxRow } from './solana_tx_row';

/** What a wallet has learned of the chain, and its payments on the way. Its parts change it in place. */
export class SolanaState {
  readonly address: string;
  /** Null until a node was asked for the first time. */
  lamports: bigint | null;
  /** Where the chain was when the balances were read. */
  slot: number | null = null;
  /** Whether it is an ordinary account that can pay. Null: unknown, or there is no account yet. */
  accountPlain: boolean | null = null;
  /** The newest activity. */
  history: readonly SolanaTxRow[] = [];
  /** By signature, in the order in which they were sent. */
  readonly pendingSends = new Map<string, SolanaPendingSend>();
  /** By address, as the next two. */
  tokenAccounts: ReadonlyMap<string, SolanaTokenAccount> = new Map();
  stakeAccounts: ReadonlyMap<string, SolanaStakeAccount> = new Map();
  /** What the stakes earned in `rewardsEpoch`, in lamports. */
  stakeRewards: ReadonlyMap<string, bigint> = new Map();
  rewardsEpoch: number | null = null;
  stakeEpoch: SolanaEpochRead | null = null;
  /** Milliseconds since the epoch. */
  stakesReadAt: number | null = null;

  constructor(address: string, lamports: bigint | null) {
    this.address = address;
    this.lamports = lamports;
  }
}
