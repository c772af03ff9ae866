/*
 * Takes a confirmed draft to the network by one of two ways, depending on whether
 * `PrepareSellDeposit` could build the transaction beforehand. Both ways get the same `payment`
 * and `record`.
 */
import type { Result } from '#/core/error/result';
import type { Payment, RecordPayment } from '#/core/payments/payment';
import type { SendRepository } from '#/core/payments/send_repository';
import type { SubmitTransfer } from '#/core/payments/submit_transfer';
import { token } from '#/toolkit/locator';
import type { SellDepositDraft } from './sell_deposit_draft';

export interface SendSellDepositParams {
  readonly payment: Payment;
  readonly draft: SellDepositDraft;
  readonly record: RecordPayment;
}

/** Sends what the user has confirmed. */
export class SendSellDeposit {
  readonly #repository: Pick<SendRepository, 'commitPending'>;
  readonly #submitTransfer: Pick<SubmitTransfer, 'call'>;

  constructor(
    repository: Pick<SendRepository, 'commitPending'>,
    submitTransfer: Pick<SubmitTransfer, 'call'>,
  ) {
    this.#repository = repository;
    this.#submitTransfer = submitTransfer;
  }

  /** Gives the transaction's id, or several with ";" between them. Null when the session has ended. */
  call({ draft, payment, record }: SendSellDepositParams): Promise<Result<string> | null> {
    // `pending` only picks the way and isn't passed on, so the commit relies on what the
    // repository and `payment` hold. Without it, the draft's request is handed over to be built
    // and sent in one go.
    return draft.pending
      ? this.#repository.commitPending(payment, record)
      : this.#submitTransfer.call({ payment, request: draft.request, record });
  }
}

export const sendSellDepositToken = token<SendSellDeposit>('SendSellDeposit');
