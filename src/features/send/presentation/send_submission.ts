import { PrerequisiteFailure } from '#/core/error/prerequisite_failure';
import type { Result } from '#/core/error/result';
import { SendBlockedException } from '#/core/error/send_blocked';
import {
  ArrivedPaymentFailure,
  BroadcastUncertainFailure,
  OutdatedTransactionFailure,
  RepeatedPaymentFailure,
  ReplacedPaymentFailure,
} from '#/core/error/transaction_errors';
import type { RecordPayment } from '#/core/payments/payment';
import { FundsInUseFailure, TransferChangedFailure } from '#/core/payments/send_failures';
import type { SendRepository } from '#/core/payments/send_repository';
import type { SubmitTransfer } from '#/core/payments/submit_transfer';
import type { TransferRequest } from '#/core/payments/transfer_request';
import { toldFailure } from '#/core/session/told_failure';
import { AppLogger } from '#/core/utils/logger';
import { SendMessages } from '#/l10n/send_messages';
import { equals } from '#/toolkit/equality';
import type { PaymentRecords } from '../domain/payment_records';
import type { StagedTransfer } from '../domain/staged_transfer';
import { emptyReview } from './send_fields';
import { reviewOf } from './send_review';
import type { SendScope } from './send_scope';

/** After these the button must not stand there for a second tap: people read them, and review the payment again. */
const toldFirst = [
  BroadcastUncertainFailure,
  RepeatedPaymentFailure,
  ReplacedPaymentFailure,
  ArrivedPaymentFailure,
  OutdatedTransactionFailure,
  FundsInUseFailure,
];

interface SendSubmissionParts {
  readonly staged: StagedTransfer;
  readonly repository: Pick<SendRepository, 'commitPending'>;
  readonly submitTransfer: Pick<SubmitTransfer, 'call'>;
  readonly records: PaymentRecords;
  readonly clock: { now(): number };
}

/** Sends what the review shows, once, and nothing else. */
export class SendSubmission {
  readonly #parts: SendSubmissionParts;

  constructor(parts: SendSubmissionParts) {
    this.#parts = parts;
  }

  /** Gives whether the transfer was sent. */
  async confirm(send: SendScope): Promise<boolean> {
    const { state } = send;
    const { request } = state;
    if (state.status !== 'review' || !request || state.replanning || state.fulfillingPrerequisite) {
      return false;
    }
    const { repository, staged, submitTransfer } = this.#parts;
    const { payment } = staged;
    const prerequisite = staged.transaction?.prerequisite ?? null;
    if (prerequisite) {
      send.change({ prerequisite, prerequisitePrompt: true, failure: null });
      return false;
    }
    // Before anything waits, so that a second tap finds it.
    send.change({ status: 'submitting', prerequisite: null, failure: null });
    if (!state.usesStagedBuild) {
      const withComment = request.copyWith({ comment: state.onChainComment });
      return this.#send(send, request, (record) =>
        submitTransfer.call({ payment, record, request: withComment }),
      );
    }
    return (
      (await this.#isAsShown(send)) &&
      this.#send(send, request, (record) => repository.commitPending(payment, record))
    );
  }

  /** Gets what the transfer lacks, and then sends it. */
  async fulfilPrerequisite(send: SendScope): Promise<boolean> {
    const { staged } = this.#parts;
    const { transaction } = staged;
    if (send.state.fulfillingPrerequisite || !send.state.prerequisitePrompt) {
      return false;
    }
    if (send.state.status !== 'review' || !transaction) {
      send.change({ prerequisitePrompt: false });
      return false;
    }
    send.change({ fulfillingPrerequisite: true, failure: null });
    const failure = await transaction.fulfilPrerequisite().then(
      () => null,
      (error) => {
        AppLogger.w(`Send: prerequisite fetch failed: ${error}`);
        return error instanceof SendBlockedException
          ? error.toFailure()
          : new PrerequisiteFailure(String(error));
      },
    );
    if (staged.transaction !== transaction) {
      return false; // Its review was left, and took the prompt along.
    }
    send.change({ fulfillingPrerequisite: false, prerequisitePrompt: false, failure });
    return failure === null && this.confirm(send);
  }

  /** Else there is nothing to send now: it can't be built, or it's not what was confirmed. */
  async #isAsShown(send: SendScope): Promise<boolean> {
    const { staged } = this.#parts;
    const comment = send.state.onChainComment;
    const result = await staged.withComment(comment);
    const { order } = staged;
    if (!result || !order) {
      return false;
    }
    if (!result.ok) {
      send.change({ status: 'review', failure: result.failure });
      return false;
    }
    const review = reviewOf(order, result.value);
    if (equals(send.state.copyWith(review), send.state)) {
      return true;
    }
    const isFee = comment !== '' && review.request?.fee !== send.state.request?.fee;
    const message = isFee ? SendMessages.feeChanged : SendMessages.transferChanged;
    send.change({ status: 'review', ...review, failure: new TransferChangedFailure(message) });
    return false;
  }

  async #send(
    send: SendScope,
    { destination }: TransferRequest,
    transfer: (record: RecordPayment) => Promise<Result<string> | null>,
  ): Promise<boolean> {
    const { clock, records, staged } = this.#parts;
    const { state } = send;
    const { coin, note, noteWentOnChain, resolvedAliasName } = state;
    const result = await transfer((txHash) =>
      records.write({
        coin,
        txId: state.copyWith({ txHash }).primaryTxHash ?? txHash,
        address: destination,
        alias: resolvedAliasName ?? '',
        note: noteWentOnChain ? '' : note.trim(),
      }),
    );
    if (!result) {
      return false;
    }
    staged.payment.tellWhoLeft(
      result.ok ? SendMessages.sent : toldFailure(result.failure).localizedMessage(),
    );
    if (result.ok) {
      staged.restart();
      send.change({ status: 'success', txHash: result.value, sentAt: new Date(clock.now()) });
      return true;
    }
    const { failure } = result;
    if (toldFirst.some((kind) => failure instanceof kind)) {
      staged.restart();
      send.change({ ...emptyReview, status: 'form', failure });
    } else {
      send.change({ status: 'review', failure });
    }
    return false;
  }
}
