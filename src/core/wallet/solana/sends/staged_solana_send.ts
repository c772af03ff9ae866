import type { Asset } from '../../../assets/asset';
import type { SolanaSendPlan } from './solana_send_plan';

/** A transaction that is priced and waits for the user. It is signed when it is sent, because it would expire. */
export interface StagedSolanaSend {
  readonly asset: Asset;
  /** As entered. */
  readonly to: string;
  readonly amount: bigint;
  /** In lamports, as `setup`, which opens an account. */
  readonly fee: bigint;
  readonly setup: bigint;
  /** What is left of the amount, when the token takes something of it. */
  readonly recipientGets: bigint | null;
  readonly plan: SolanaSendPlan;
  readonly computeUnitLimit: number;
  readonly microLamportsPerUnit: number;
}

/** What both ways of staging begin with. */
export interface SolanaSendOrder {
  readonly asset: Asset;
  readonly recipient: string;
  readonly amount: bigint;
  readonly sweep: boolean;
  readonly references: readonly string[];
  readonly memo: string | null;
}
