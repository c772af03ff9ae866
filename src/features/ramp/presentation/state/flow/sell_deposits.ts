/*
 * Leads the coins of a sale from verification, through a draft that the user confirms, to the
 * payment. `pay` moves `depositStage` from 'none' through 'verifying' and 'preparing' to 'ready',
 * `confirm` sets 'sending', and `#leave` puts it back to 'none'. `resume` enters `pay` again with
 * what the stored order remembers. They share `#attempt` and `#current`: a raised attempt number
 * makes each earlier `isWanted` false, which `pay` and `confirm` test after waiting.
 */
import type { Failure } from '#/core/error/failures';
import type { Result } from '#/core/error/result';
import { firstTxId } from '#/core/payments/first_tx_id';
import { hasPaidIt } from '#/core/payments/has_paid_it';
import type { Payment } from '#/core/payments/payment';
import { equals } from '#/toolkit/equality';
import { RampDepositMismatchFailure, RampOrderClosedFailure } from '../../../domain/ramp_failures';
import type { RampOrderRecord } from '../../../domain/ramp_order_record';
import { RampReturn } from '../../../domain/ramp_return';
import type { PrepareSellDeposit } from '../../../domain/sell/prepare_sell_deposit';
import type { SellDepositDraft } from '../../../domain/sell/sell_deposit_draft';
import type { SendSellDeposit } from '../../../domain/sell/send_sell_deposit';
import type { VerifySellDeposit, VerifySellDepositParams } from '../../../domain/sell/verify_sell_deposit';
import { rampFailureMessage } from '../../texts/ramp_failure_message';
import { rampNoticeText } from '../../texts/ramp_notice_text';
import { rampAssetOf, rampTickerOf } from '../../texts/ramp_order_texts';
import type { RampNotice } from '../ramp_fields';
import { type DepositOutcome, depositOutcomeOf } from './deposit_outcome';
import type { RampNotices } from './ramp_notices';
import type { RampOrders } from './ramp_orders';
import type { RampReads } from './ramp_reads';
import type { RampScope } from './ramp_scope';

/** A sale can end while its deposit waits for the user. */
const verifiedForMs = 60_000;

export interface SellDepositsParts {
  readonly payment: Payment;
  readonly clock: { elapsed(): number };
  readonly verifyDeposit: Pick<VerifySellDeposit, 'call'>;
  readonly prepareDeposit: Pick<PrepareSellDeposit, 'call'>;
  readonly sendDeposit: Pick<SendSellDeposit, 'call'>;
  readonly orders: RampOrders;
  readonly reads: RampReads;
  readonly notices: RampNotices;
}

/**
 * Keeps the parameters, so that the same question can be asked again before sending. `verifiedAt`
 * is a reading of `clock.elapsed()` and compares only with other readings of it, not with a date.
 */
interface VerifiedSale {
  readonly sale: VerifySellDepositParams;
  readonly verifiedAt: number;
}

/** Sends the coins of a sale: once, and only while MoonPay waits for them. */
export class SellDeposits {
  readonly #parts: SellDepositsParts;
  /**
   * Raised by `#begin` and by `#leave`, so an attempt is outdated as soon as it is left, even if
   * no other follows.
   */
  #attempt = 0;
  /**
   * Set once a sale is verified and cleared by `#leave`. `confirm` does nothing without it.
   */
  #current: VerifiedSale | null = null;

  constructor(parts: SellDepositsParts) {
    this.#parts = parts;
  }

  /** Up to where the user is asked. `result` is what MoonPay's page said, if it came back. */
  async pay(ramp: RampScope, record: RampOrderRecord, result: RampReturn | null): Promise<void> {
    const { clock, payment, prepareDeposit, verifyDeposit } = this.#parts;
    const { coin, depositStage } = ramp.state;
    const asset = rampAssetOf(coin, record);
    // No wait lies between this test and the change to 'verifying', so of two calls in a row the
    // second finds the stage taken.
    if (!asset || depositStage !== 'none' || record.hasDeposit) {
      return;
    }
    const depositOrderId = record.externalTransactionId;
    ramp.change({ depositStage: 'verifying', depositOrderId, depositFailure: null });
    const isWanted = this.#begin();
    const sale = { record, coin, asset, result, isWanted };
    const verified = await verifyDeposit.call(sale);
    if (!isWanted()) {
      return;
    }
    if (!verified.ok) {
      await this.#refuse(ramp, record, verified.failure);
      return;
    }
    // The minute counts from when the answer came, not from when it was asked for.
    this.#current = { sale, verifiedAt: clock.elapsed() };
    ramp.change({ depositStage: 'preparing' });
    const deposit = verified.value;
    const draft = await prepareDeposit.call({
      payment,
      coin,
      asset,
      deposit,
      paysFor: record.paymentKey,
      isWanted,
    });
    if (!draft || !isWanted()) {
      return;
    }
    if (draft.ok) {
      ramp.change({ depositStage: 'ready', draft: draft.value });
      return;
    }
    // Preparing can fail because the coins were already paid, so the failure goes through
    // `#outcomeOf` and may still end as sent. An unsent outcome ends the sale here even if it
    // isn't final, for there is no draft to go back to.
    await this.#end(ramp, record, await this.#outcomeOf(draft, depositOrderId));
  }

  /** For a sale that was left before its coins were sent. */
  async resume(ramp: RampScope, orderId: string): Promise<void> {
    const record = this.#parts.orders.find(orderId);
    // `find` adds what the wallet knows, so a sale whose coins have left in the meantime isn't
    // taken for a waiting one.
    if (record?.awaitsDeposit && !ramp.state.opening) {
      await this.pay(ramp, record, returnOf(record));
    }
  }

  /** The user has read what the draft says. */
  async confirm(ramp: RampScope): Promise<void> {
    const { depositStage, draft } = ramp.state;
    const current = this.#current;
    if (depositStage !== 'ready' || !draft || !current) {
      return;
    }
    // Before anything waits, so that a second tap finds it.
    ramp.change({ depositStage: 'sending', depositFailure: null });
    // The attempt is still the one that `pay` began; confirming starts no new one.
    const { isWanted, record: begun } = current.sale;
    const change = await this.#changeSince(current, draft);
    if (!isWanted()) {
      return;
    }
    // Looked up again after the wait, because the record in the sale dates from the start of
    // `pay`. A deposit found now outweighs whatever the second verification said.
    const record = this.#parts.orders.find(begun.externalTransactionId) ?? begun;
    const obstacle = record.hasDeposit
      ? new RampOrderClosedFailure('The coins of this sell were sent before', 'awaitingDeposit')
      : change;
    if (obstacle) {
      await this.#refuse(ramp, record, obstacle);
    } else {
      await this.#send(ramp, record, draft);
    }
  }

  /** What is on its way can't be called off. */
  dismiss(ramp: RampScope): void {
    if (ramp.state.depositStage !== 'sending') {
      this.#leave(ramp, null);
    }
  }

  async #send(ramp: RampScope, record: RampOrderRecord, draft: SellDepositDraft): Promise<void> {
    const { orders, payment, sendDeposit } = this.#parts;
    const orderId = record.externalTransactionId;
    const result = await sendDeposit.call({
      payment,
      draft,
      // Notes the transaction when the coins leave, without waiting for the final result, so the
      // order has it even if the session ends first. Nothing is noted while `hasLeft` is false.
      record: async (txIds, hasLeft) => {
        if (hasLeft) {
          await orders.change(orderId, { depositTxId: firstTxId(txIds) });
        }
      },
    });
    if (!result) {
      return; // The session has ended.
    }
    const outcome = await this.#outcomeOf(result, orderId);
    // An uncertain payment ends the sale like a sent one, since offering it again could pay twice.
    // Only a failure that isn't final keeps the draft and returns to 'ready', where the user can
    // confirm once more.
    if (outcome.kind !== 'unsent' || outcome.isFinal) {
      await this.#end(ramp, record, outcome);
      return;
    }
    payment.tellWhoLeft(rampFailureMessage(outcome.failure, ramp.state.coin));
    ramp.change({ depositStage: 'ready', depositFailure: outcome.failure });
  }

  async #outcomeOf(result: Result<unknown>, orderId: string): Promise<DepositOutcome> {
    const { orders } = this.#parts;
    // The failure itself names the earlier payment. It has to be written down before
    // `orders.find`, so that the outcome is judged by an order that knows its transaction.
    if (!result.ok && hasPaidIt(result.failure)) {
      await orders.change(orderId, { depositTxId: result.failure.txId });
    }
    return depositOutcomeOf(result, orders.find(orderId));
  }

  /** Why the user has to read it all again. Null: MoonPay still wants what they have read. */
  async #changeSince(
    { sale, verifiedAt }: VerifiedSale,
    { deposit }: SellDepositDraft,
  ): Promise<Failure | null> {
    const { clock, orders, verifyDeposit } = this.#parts;
    const { externalTransactionId, state } = sale.record;
    const stateNow = orders.find(externalTransactionId)?.state ?? null;
    // Going from null to 'awaitingDeposit' is the expected course and no move; from null to
    // 'failed' is one.
    const hasMoved = stateNow !== state && stateNow !== 'awaitingDeposit';
    // After exactly 60000 ms the old answer still holds, and at 60001 it is asked for again. A
    // move makes the age irrelevant.
    if (!hasMoved && clock.elapsed() - verifiedAt <= verifiedForMs) {
      return null;
    }
    const verified = await verifyDeposit.call(sale);
    if (!verified.ok) {
      return verified.failure;
    }
    this.#current = { sale, verifiedAt: clock.elapsed() };
    // Compared by value with the deposit that the draft was made from: any difference means that
    // the user confirmed something else.
    return equals(verified.value, deposit)
      ? null
      : new RampDepositMismatchFailure('MoonPay has another deposit address now', 'address');
  }

  /** Nothing was sent, because of what MoonPay says. */
  async #refuse(
    ramp: RampScope,
    { externalTransactionId }: RampOrderRecord,
    failure: Failure,
  ): Promise<void> {
    const { notices, orders } = this.#parts;
    // The write starts before `#leave` reads the orders to show, but is awaited only afterwards,
    // so the sheet closes without waiting for storage.
    const noted =
      failure instanceof RampDepositMismatchFailure
        ? orders.change(externalTransactionId, { depositMismatch: true })
        : null;
    this.#leave(ramp, notices.fail(failure));
    await noted;
    await orders.refresh(ramp, externalTransactionId);
  }

  async #end(ramp: RampScope, record: RampOrderRecord, outcome: DepositOutcome): Promise<void> {
    const { notices, payment, reads } = this.#parts;
    const { coin } = ramp.state;
    const notice =
      outcome.kind === 'unsent'
        ? notices.fail(outcome.failure)
        : notices.say(
            outcome.kind === 'sent' ? 'depositSent' : 'depositUncertain',
            rampTickerOf(coin, record),
          );
    // Uses the same words as the notice, and comes before `#leave` discards the payment.
    payment.tellWhoLeft(rampNoticeText(notice, coin));
    this.#leave(ramp, notice);
    // Read again because the coins may have left; a failed read keeps the old balances.
    await reads.readBalances(ramp);
  }

  /** The result tells whether the user still waits for it. */
  #begin(): () => boolean {
    this.#attempt += 1;
    // Held by the returned function: attempt 1 stays wanted until `#leave` makes the number 2, or
    // until the session ends.
    const attempt = this.#attempt;
    return () => attempt === this.#attempt && this.#parts.payment.session.isActive;
  }

  /** Frees what the wallet keeps back for it. */
  #leave(ramp: RampScope, notice: RampNotice | null): void {
    // Comes first, so that whatever still waits finds itself outdated.
    this.#attempt += 1;
    this.#current = null;
    this.#parts.payment.discard();
    ramp.change({
      depositStage: 'none',
      depositOrderId: null,
      draft: null,
      depositFailure: null,
      orders: this.#parts.orders.shown,
      notice: notice ?? undefined,
    });
  }
}

/** What MoonPay's page said back then, if it came back: also without an address, what it named has to fit. */
function returnOf(record: RampOrderRecord): RampReturn {
  // The order keeps no status from the page, so that is null, while the other values are handed on
  // as they were stored.
  return new RampReturn({
    transactionId: record.moonPayId,
    transactionStatus: null,
    baseCurrencyCode: record.returnedCurrency,
    baseCurrencyAmount: record.returnedAmount,
    depositWalletAddress: record.returnedDepositAddress,
    depositWalletAddressTag: record.returnedDepositTag,
  });
}
