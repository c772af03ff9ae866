/*
 * Keeps a built transfer with its engine handle until it is released, while the sending itself is
 * a function passed in by whoever built it.
 */
import { BuiltTransaction } from '../built_transaction';
import type { MoneroPending } from './build_transaction';

/** A transfer that the engine has built. */
export class MoneroPendingTransaction extends BuiltTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  protected readonly send: () => Promise<string>;
  readonly #pending: MoneroPending;

  constructor(pending: MoneroPending, send: () => Promise<string>) {
    super();
    this.id = pending.txId;
    this.amount = pending.amount;
    this.fee = pending.fee;
    this.send = send;
    this.#pending = pending;
  }

  protected override async release(): Promise<void> {
    const { api, handle } = this.#pending;
    // The handle belongs to the engine and means nothing once that has ended.
    if (!api.hasEnded) {
      await api.call('pendingDiscard', handle);
    }
  }
}
