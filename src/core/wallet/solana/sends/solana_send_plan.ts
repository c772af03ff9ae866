import type { SolanaStakeAction } from './solana_stake_action';

/** Lamports for a wallet. */
export interface SolPayment {
  readonly kind: 'sol';
  readonly recipient: string;
  readonly lamports: bigint;
}

export interface SolanaTokenTransfer {
  readonly kind: 'token';
  readonly mint: string;
  readonly program: string;
  readonly decimals: number;
  /** The accounts that pay, each with what the token takes of its part. At least one. */
  readonly sources: readonly { readonly account: string; readonly amount: bigint; readonly fee: bigint }[];
  /** The token account that receives. */
  readonly destination: string;
  /** The wallet that `destination` is opened for; null when it is there. */
  readonly openFor: string | null;
  /** The token can take a fee, so its transfers name it. */
  readonly withFee: boolean;
}

/** What a transaction of the wallet does. */
export interface SolanaSendPlan {
  readonly payment: SolPayment | SolanaTokenTransfer | SolanaStakeAction;
  /** Addresses that the receiver finds the payment by. */
  readonly references: readonly string[];
  readonly memo: string | null;
}
