import { ok, type Result } from '#/core/error/result';
import type { ScreenSession } from '#/core/session/screen_session';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { Turns } from '#/toolkit/turns';
import type { RatePricing, SendRepository } from './send_repository';
import type { TransferRequest } from './transfer_request';

export interface StagedOrder {
  /** With the amount that was asked for. Its comment is left to `build`. */
  readonly request: TransferRequest;
  readonly pricing: RatePricing;
}

interface Staged {
  readonly order: StagedOrder;
  /** Null: the last one is gone, and none could be built after it. */
  readonly transaction: PendingTransaction | null;
  readonly comment: string;
}

/**
 * The one transaction that is built and waits for its review. The wallet keeps coins back for it, so each one ends
 * before the next is built: sent, or discarded, also when it came too late for anybody to want it.
 */
export class StagedTransfer {
  readonly #repository: Pick<SendRepository, 'buildRatePriced'>;
  readonly #session: Pick<ScreenSession, 'isActive'>;
  readonly #turns = new Turns();
  #attempt = 0;
  #staged: Staged | null = null;

  constructor(repository: Pick<SendRepository, 'buildRatePriced'>, session: Pick<ScreenSession, 'isActive'>) {
    this.#repository = repository;
    this.#session = session;
  }

  get order(): StagedOrder | null {
    return this.#staged?.order ?? null;
  }

  get transaction(): PendingTransaction | null {
    return this.#staged?.transaction ?? null;
  }

  /** Gives up what is there or on its way. The result tells whether nobody has called this again since. */
  restart(): () => boolean {
    this.#attempt += 1;
    const attempt = this.#attempt;
    // At once, because the wallet may be about to close.
    const ended = this.transaction?.discard();
    void this.#turns.take(async () => ended);
    this.#staged = null;
    return () => attempt === this.#attempt && this.#session.isActive;
  }

  /** Null when it was given up meanwhile. */
  async build(order: StagedOrder, comment: string): Promise<Result<PendingTransaction> | null> {
    const isWanted = this.restart();
    this.#staged = { order, comment, transaction: null };
    return this.#turns.take(async () => {
      if (!isWanted()) {
        return null;
      }
      const result = await this.#repository.buildRatePriced(
        order.request.copyWith({ comment }),
        order.pricing,
      );
      if (!isWanted()) {
        if (result.ok) {
          await result.value.discard();
        }
        return null;
      }
      this.#staged = { order, comment, transaction: result.ok ? result.value : null };
      return result;
    });
  }

  /** The same with this comment. It's built anew where it has another one, or is gone. Null when it was given up. */
  async withComment(comment: string): Promise<Result<PendingTransaction> | null> {
    const staged = this.#staged;
    if (staged?.transaction && staged.comment === comment) {
      return ok(staged.transaction);
    }
    return staged && this.build(staged.order, comment);
  }
}
