import { BroadcastUncertainException, TransactionException } from '../error/transaction_errors';
import { AppLogger } from '../utils/logger';
import type { PendingTransaction } from './pending_transaction';
import type { PoolName } from './pool_name';
import type { SendPrerequisite } from './send_prerequisite';
import { SendTerms } from './send_terms';

/**
 * The one rule by which all chains send, so that nobody pays twice:
 *
 * - A second `commit` joins the first, and what was sent stays sent.
 * - What was refused can be sent again. What may have left can't be: from then on it is the wallet's business.
 * - What was given up is never sent.
 */
export abstract class BuiltTransaction implements PendingTransaction {
  abstract readonly id: string;
  abstract readonly amount: bigint;
  abstract readonly fee: bigint;
  readonly sourcePools: readonly PoolName[] = [];
  readonly feeCeiling: bigint | null = null;
  readonly sendTerms: SendTerms = SendTerms.none;
  #sending: Promise<string> | null = null;
  #isGivenUp = false;

  get prerequisite(): SendPrerequisite | null {
    return null;
  }

  async fulfilPrerequisite(): Promise<void> {}

  /** Gives the transaction's id. When it may have left, it throws a `BroadcastUncertainException`. */
  protected abstract send(): Promise<string>;

  /** Frees what the chain keeps back for it. */
  protected async release(): Promise<void> {}

  commit(): Promise<string> {
    this.#sending ??= this.#send();
    return this.#sending;
  }

  async discard(): Promise<void> {
    // People leave a page while it still sends. Without a wait otherwise, because the wallet may be about to close.
    const mayHaveLeft =
      this.#sending !== null &&
      (await this.#sending.then(
        () => true,
        (error) => error instanceof BroadcastUncertainException,
      ));
    if (!mayHaveLeft && !this.#isGivenUp) {
      this.#isGivenUp = true;
      await this.release().catch((error) => AppLogger.w(`A transaction could not be discarded: ${error}`));
    }
  }

  async #send(): Promise<string> {
    if (this.#isGivenUp) {
      throw new TransactionException('This transaction was given up');
    }
    try {
      return await this.send();
    } catch (error) {
      if (!(error instanceof BroadcastUncertainException)) {
        this.#sending = null;
      }
      throw error;
    }
  }
}

/** For chains that keep nothing back for a transaction. */
export class SignedTransaction extends BuiltTransaction {
  constructor(
    readonly id: string,
    readonly amount: bigint,
    readonly fee: bigint,
    protected readonly send: () => Promise<string>,
  ) {
    super();
  }
}
