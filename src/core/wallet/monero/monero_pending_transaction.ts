import { BuiltTransaction } from '../built_transaction';
import type { MoneroPending } from './build_transaction';

/** A transfer that the engine has built. */
export class MoneroPendingTransaction extends BuiltTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  protected readonly isRepeatable = true;
  protected readonly send: () => Promise<string>;

  constructor({ txId, amount, fee }: MoneroPending, send: () => Promise<string>) {
    super();
    this.id = txId;
    this.amount = amount;
    this.fee = fee;
    this.send = send;
  }
}
