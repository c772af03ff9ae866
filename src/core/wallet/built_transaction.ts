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
 * - What was refused can be sent again. What may have left can be so only where the chain allows it.
 * - Once it may have left, only its arrival or its end (`endDoubt`) settles that: the network also refuses what it has
 *   already.
 * - What was given up is never sent.
 */
export abstract class BuiltTransaction implements PendingTransaction {
  abstract readonly id: string;
  abstract readonly amount: bigint;
  abstract readonly fee: bigint;
  readonly sourcePools: readonly PoolName[] = [];
  readonly feeCeiling: bigint | null = null;
  readonly sendTerms: SendTerms = SendTerms.none;
  /** Whether a further `send` can't pay twice: it sends the same bytes, or others once the first are void. */
  protected abstract readonly isRepeatable: boolean;
  #sending: Promise<string> | null = null;
  #doubt: BroadcastUncertainException | null = null;
  #isGivenUp = false;

  get prerequisite(): SendPrerequisite | null {
    return null;
  }

  async fulfilPrerequisite(): Promise<void> {}

  /** Gives the transaction's id. When it may have left, it throws a `BroadcastUncertainException`. */
  protected abstract send(): Promise<string>;

  /** For what may have left and can't arrive any more, such as an expired transaction. */
  protected endDoubt(): void {
    this.#doubt = null;
  }

  /** Frees what the chain keeps back for it. */
  protected async release(): Promise<void> {}

  commit(): Promise<string> {
    this.#sending ??= this.#send();
    return this.#sending;
  }

  async discard(): Promise<void> {
    // People leave a page while it still sends. Without a wait otherwise, because the wallet may be about to close.
    const isSent =
      this.#sending !== null &&
      (await this.#sending.then(
        () => true,
        () => false,
      ));
    if (!isSent && !this.#doubt && !this.#isGivenUp) {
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
      if (error instanceof BroadcastUncertainException) {
        this.#doubt = error;
      }
      if (!this.#doubt || this.isRepeatable) {
        this.#sending = null;
      }
      throw this.#doubt ?? error;
    }
  }
}
