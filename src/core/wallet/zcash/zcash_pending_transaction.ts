import type { ZcashPlan, ZcashSignedTransaction } from '#/platform/engines/zcash_calls';
import { AppLogger } from '../../utils/logger';
import { BuiltTransaction } from '../built_transaction';
import type { PoolName } from '../pool_name';
import { SaplingParamsPrerequisite } from '../send_prerequisite';
import type { SaplingParams } from './sapling_params';
import { poolNames } from './zcash_reads';
import type { ZcashSession } from './zcash_session';
import { zcashAssetId, zcashPrivacyOfPools } from './zcash_transfer_from';

const saplingPool = 1;

interface StagedPayment {
  readonly session: ZcashSession;
  readonly plan: ZcashPlan;
  /** What the recipient gets. */
  readonly amount: bigint;
  readonly comment: string;
  /** Moves the wallet's own transparent funds. */
  readonly isShield: boolean;
  readonly now: Date;
}

interface PaymentServices {
  readonly saplingParams: SaplingParams;
  /** Sends the transaction, and does nothing beside it. */
  readonly send: (payment: ZcashPendingTransaction) => Promise<string>;
  /** The notes are free again. */
  readonly onReleased: () => void;
}

/** A plan whose notes are locked until it is sent or discarded. */
export class ZcashPendingTransaction extends BuiltTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  override readonly sourcePools: readonly PoolName[];
  readonly session: ZcashSession;
  readonly plan: ZcashPlan;
  readonly #staged: StagedPayment;
  readonly #services: PaymentServices;
  #signed: ZcashSignedTransaction | null = null;

  constructor(staged: StagedPayment, services: PaymentServices) {
    super();
    const { amount, isShield, now, plan, session } = staged;
    this.id = `${isShield ? 'zec-shield' : 'zec-plan'}-${plan.expiryHeight}-${now.getTime() * 1000}`;
    this.amount = amount;
    this.fee = plan.fee;
    const spent = new Set(plan.inputs.map(({ pool }) => pool));
    this.sourcePools = poolNames.filter((_, pool) => spent.has(pool as never));
    this.session = session;
    this.plan = plan;
    this.#staged = staged;
    this.#services = services;
  }

  /** Read at every draw, so it asks nobody. */
  override get prerequisite(): SaplingParamsPrerequisite | null {
    const { inputs, outputs } = this.plan;
    const isSapling = ({ pool }: { readonly pool: number }) => pool === saplingPool;
    const spendsSapling = inputs.some(isSapling);
    if (this.#services.saplingParams.arePresent || !(spendsSapling || outputs.some(isSapling))) {
      return null;
    }
    return new SaplingParamsPrerequisite({
      reason: spendsSapling ? 'spendsSaplingNotes' : 'paysSaplingAddress',
    });
  }

  override async fulfilPrerequisite(): Promise<void> {
    if (this.prerequisite) {
      AppLogger.i('Zcash: downloading the Sapling parameters');
      await this.#services.saplingParams.download();
    }
  }

  /** Always the same bytes: others would spend the same notes and be refused, while the first ones arrive. */
  async sign(): Promise<ZcashSignedTransaction> {
    this.#signed ??= await this.session.sign(this.plan.id);
    return this.#signed;
  }

  /** Its row in the activity until the chain has it. */
  get row() {
    const { comment, isShield } = this.#staged;
    const { inputs, outputs } = this.plan;
    return {
      assetId: zcashAssetId,
      amount: isShield ? 0n : this.amount,
      feeAtomic: this.fee,
      comment,
      privacy: zcashPrivacyOfPools(new Set([...inputs, ...outputs].map(({ pool }) => pool))),
      purpose: isShield ? ('shield' as const) : null,
    };
  }

  protected send(): Promise<string> {
    return this.#services.send(this);
  }

  protected override async release(): Promise<void> {
    if (!this.session.hasEnded) {
      await this.session.freePlan(this.plan.id).finally(() => this.#services.onReleased());
    }
  }
}
