import { BuiltTransaction } from '../built_transaction';
import type { SendPlan } from './plan_send';

interface SignedSend {
  readonly txid: string;
  readonly plan: Pick<SendPlan, 'amount' | 'fee'>;
  readonly handOver: () => Promise<void>;
}

/** A signed transaction. No coin is kept back for it before it is sent. */
export class UtxoPendingTransaction extends BuiltTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  protected readonly isRepeatable = true;
  readonly #handOver: () => Promise<void>;

  constructor({ handOver, plan, txid }: SignedSend) {
    super();
    this.id = txid;
    this.amount = plan.amount;
    this.fee = plan.fee;
    this.#handOver = handOver;
  }

  protected async send(): Promise<string> {
    await this.#handOver();
    return this.id;
  }
}
