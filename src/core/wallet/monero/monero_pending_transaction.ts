import { BroadcastUncertainException } from '../../error/exceptions';
import type { PendingTransaction } from '../pending_transaction';
import type { MoneroPending } from './build_transaction';

/** A built transfer. `broadcast` sends it and gives its id. */
export class MoneroPendingTransaction implements PendingTransaction {
  readonly id: string;
  readonly amount: bigint;
  readonly fee: bigint;
  readonly #broadcast: () => Promise<string>;
  #sending: Promise<string> | null = null;

  constructor({ txId, amount, fee }: MoneroPending, broadcast: () => Promise<string>) {
    this.id = txId;
    this.amount = amount;
    this.fee = fee;
    this.#broadcast = broadcast;
  }

  /** Once it may have left, it is not sent again: the daemon would call it a double spend, as if it had failed. */
  commit(): Promise<string> {
    this.#sending ??= this.#send();
    return this.#sending;
  }

  /** The engine keeps nothing back for it. */
  async discard(): Promise<void> {}

  async #send(): Promise<string> {
    try {
      return await this.#broadcast();
    } catch (error) {
      if (!(error instanceof BroadcastUncertainException)) {
        this.#sending = null;
      }
      throw error;
    }
  }
}
