import { PrerequisiteFailure } from '#/core/error/prerequisite_failure';
import type { Result } from '#/core/error/result';
import { BroadcastUncertainFailure } from '#/core/error/transaction_errors';
import type { ScreenSession } from '#/core/session/screen_session';
import { AppLogger } from '#/core/utils/logger';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { UnfinishedPaymentStore } from '#/core/wallet_data/unfinished_payment_store';
import { SendMessages } from '#/l10n/send_messages';
import { equals } from '#/toolkit/equality';
import type { PaymentRecords } from '../domain/payment_records';
import { TransferChangedFailure } from '../domain/send_failures';
import type { SendRepository } from '../domain/send_repository';
import type { StagedTransfer } from '../domain/staged_transfer';
import type { SubmitTransfer } from '../domain/submit_transfer';
import type { TransferRequest } from '../domain/transfer_request';
import { emptyReview } from './send_fields';
import { reviewOf } from './send_review';
import type { SendScope } from './send_scope';

interface SendSubmissionParts {
  readonly session: ScreenSession;
  readonly staged: StagedTransfer;
  readonly repository: Pick<SendRepository, 'commitPending'>;
  readonly submitTransfer: Pick<SubmitTransfer, 'call'>;
  readonly records: PaymentRecords;
  readonly unfinished: UnfinishedPaymentStore;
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
    const { staged } = this.#parts;
    const prerequisite = staged.transaction?.prerequisite ?? null;
    if (prerequisite) {
      send.change({ prerequisite, prerequisitePrompt: true, failure: null });
      return false;
    }
    // Before anything waits, so that a second tap finds it.
    send.change({ status: 'submitting', prerequisite: null, failure: null });
    if (!state.usesStagedBuild) {
      const withComment = request.copyWith({ comment: state.onChainComment });
      return this.#send(send, request, () => this.#parts.submitTransfer.call({ request: withComment }));
    }
    const transaction = await this.#transactionAsShown(send);
    return (
      transaction !== null &&
      this.#send(send, request, () => this.#parts.repository.commitPending(transaction))
    );
  }

  /** Gets what the transfer lacks, and then sends it. */
  async fulfilPrerequisite(send: SendScope): Promise<boolean> {
    const { staged } = this.#parts;
    const { transaction } = staged;
    if (send.state.fulfillingPrerequisite) {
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
        return new PrerequisiteFailure(String(error));
      },
    );
    if (staged.transaction !== transaction) {
      return false; // Its review was left, and took the prompt along.
    }
    send.change({ fulfillingPrerequisite: false, prerequisitePrompt: false, failure });
    return failure === null && this.confirm(send);
  }

  /** Null when there is nothing to send now: it can't be built, or it's not what was confirmed. */
  async #transactionAsShown(send: SendScope): Promise<PendingTransaction | null> {
    const { staged } = this.#parts;
    const comment = send.state.onChainComment;
    const result = await staged.withComment(comment);
    const { order } = staged;
    if (!result || !order) {
      return null;
    }
    if (!result.ok) {
      send.change({ status: 'review', failure: result.failure });
      return null;
    }
    const review = reviewOf(order, result.value);
    if (equals(send.state.copyWith(review), send.state)) {
      return result.value;
    }
    const isFee = comment !== '' && review.request?.fee !== send.state.request?.fee;
    const message = isFee ? SendMessages.feeChanged : SendMessages.transferChanged;
    send.change({ status: 'review', ...review, failure: new TransferChangedFailure(message) });
    return null;
  }

  async #send(
    send: SendScope,
    { destination }: TransferRequest,
    transfer: () => Promise<Result<string>>,
  ): Promise<boolean> {
    const { clock, records, session, staged, unfinished } = this.#parts;
    const { coin, note, noteWentOnChain, resolvedAliasName } = send.state;
    await unfinished.begin(session.walletId);
    if (!session.isActive) {
      return false;
    }
    const result = await transfer();
    const sent = result.ok ? send.state.copyWith({ txHash: result.value }) : null;
    if (sent) {
      await records.write({
        coin,
        txId: sent.primaryTxHash ?? sent.txHash ?? '',
        address: destination,
        alias: resolvedAliasName ?? '',
        note: noteWentOnChain ? '' : note.trim(),
      });
    }
    if (!session.isActive) {
      return false; // Nobody is there to be told. The next opening of the wallet does it.
    }
    void unfinished.end(session.walletId);
    if (result.ok) {
      staged.restart();
      send.change({ status: 'success', txHash: result.value, sentAt: new Date(clock.now()) });
      return true;
    }
    const { failure } = result;
    if (failure instanceof BroadcastUncertainFailure) {
      staged.restart();
      send.change({ ...emptyReview, status: 'form', failure });
    } else {
      send.change({ status: 'review', failure });
    }
    return false;
  }
}
