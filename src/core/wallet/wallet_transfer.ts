import { Value } from '#/toolkit/value';

export type TransferPrivacy = 'shielded' | 'transparent' | 'mixed';

/** For readers of stored records. */
export const transferPurposes = {
  shield: true,
  poolMigration: true,
  selfTransfer: true,
  approval: true,
  contractCall: true,
  stake: true,
  unstake: true,
  stakeWithdrawal: true,
  /** Nobody was paid, and at most its fee is gone. See `isUnsent`. */
  failed: true,
};

export type TransferPurpose = keyof typeof transferPurposes;

interface Leg {
  /** Empty when the chain can't name the transaction. */
  readonly txId: string;
  /** Empty for ZANO itself. */
  readonly assetId: string;
  /** Never negative: `incoming` gives the direction. */
  readonly amount: bigint;
  readonly incoming: boolean;
  /** 0 while it waits to be mined. */
  readonly confirmations: number;
  readonly timestamp: Date;
}

interface LegDetails {
  /** In the chain's own coin. */
  readonly feeAtomic: bigint | null;
  /** The memo that lies on the chain. */
  readonly comment: string;
  readonly privacy: TransferPrivacy | null;
  readonly purpose: TransferPurpose | null;
}

/** One leg of a transaction: one asset that came in or went out. */
export class WalletTransfer extends Value<Leg & LegDetails> {
  constructor({
    feeAtomic = null,
    comment = '',
    privacy = null,
    purpose = null,
    ...leg
  }: Leg & Partial<LegDetails>) {
    super({ ...leg, feeAtomic, comment, privacy, purpose });
  }

  /** It has cost nothing, because no block ever had it. Its amount is what was ordered. */
  get isUnsent(): boolean {
    return this.purpose === 'failed' && this.feeAtomic === 0n;
  }

  /** Nothing moved but the fee. */
  get isFeeOnly(): boolean {
    return !this.incoming && this.amount === 0n;
  }
}
