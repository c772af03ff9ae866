import { ok, type Result } from '#/core/error/result';
import type { Payment } from '#/core/payments/payment';
import type { RatePricing, SendRepository } from '#/core/payments/send_repository';
import type { TransferRequest } from '#/core/payments/transfer_request';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';

export interface StagedOrder {
  /** With the amount that was asked for. Its comment is left to `build`. */
  readonly request: TransferRequest;
  readonly pricing: RatePricing;
}

interface Staged {
  readonly order: StagedOrder;
  readonly comment: string;
}

/** What the payment's transaction was built for, so that it can be built again with another comment. */
export class StagedTransfer {
  readonly payment: Payment;
  readonly #repository: Pick<SendRepository, 'buildRatePriced'>;
  #staged: Staged | null = null;

  constructor(repository: Pick<SendRepository, 'buildRatePriced'>, payment: Payment) {
    this.payment = payment;
    this.#repository = repository;
  }

  get order(): StagedOrder | null {
    return this.#staged?.order ?? null;
  }

  /** Null: the last one is gone, and none could be built after it. */
  get transaction(): PendingTransaction | null {
    return this.payment.transaction;
  }

  /** Gives up what is there or on its way. The result tells whether nobody has called this again since. */
  restart(): () => boolean {
    this.#staged = null;
    return this.payment.discard();
  }

  /** Null when it was given up meanwhile. */
  build(order: StagedOrder, comment: string): Promise<Result<PendingTransaction> | null> {
    this.#staged = { order, comment };
    const request = order.request.copyWith({ comment });
    return this.#repository.buildRatePriced(this.payment, request, order.pricing);
  }

  /** The same with this comment. It's built anew where it has another one, or is gone. Null when it was given up. */
  async withComment(comment: string): Promise<Result<PendingTransaction> | null> {
    const { transaction } = this;
    const staged = this.#staged;
    if (transaction && staged?.comment === comment) {
      return ok(transaction);
    }
    return staged && this.build(staged.order, comment);
  }
}
