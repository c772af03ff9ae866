/*
 * Carries out a confirmed private payment: it opens an order with the bridge, sends TDUSD to the
 * order's deposit address and moves the screen on to the status step. The path is pay, #open,
 * #amountFor, #send, and a null from any of them ends it. The scope's state holds the order
 * between attempts, so a second try can go on with the one already open. The order is written to
 * the swap records before the transfer is submitted, and the session is checked again after waits,
 * because the wallet can be closed meanwhile.
 */
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { type Failure, WordedFailure } from '#/core/error/failures';
import type { SaveNote } from '#/core/notes/save_note';
import { SaveNoteParams } from '#/core/notes/save_note_params';
import type { BuildTransfer } from '#/core/payments/build_transfer';
import { firstTxId } from '#/core/payments/first_tx_id';
import type { Payment } from '#/core/payments/payment';
import type { SubmitTransfer } from '#/core/payments/submit_transfer';
import { toldFailure } from '#/core/session/told_failure';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { AppLogger } from '#/core/utils/logger';
import { orderOf } from '#/core/wallet/payments/payment_under_way';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import { checkOrderDeposit, latestDepositAt } from '#/features/swap/domain/orders/check_order_deposit';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import type { SwapRecords } from '#/features/swap/presentation/flow/swap_records';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import type { PrivatePayPayout } from '../../domain/private_pay_payout';
import type { PrivatePayQuote } from '../../domain/private_pay_quote';
import type { PrivatePayRepository } from '../../domain/private_pay_repository';
import { orderProblem } from './order_problem';
import { loadFunds } from './private_pay_funds';
import type { PrivatePayPricing } from './private_pay_pricing';
import type { PrivatePayScope } from './private_pay_scope';

export interface PrivatePayDepositParts {
  readonly payment: Payment;
  readonly repository: Pick<PrivatePayRepository, 'open'>;
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly buildTransfer: Pick<BuildTransfer, 'call'>;
  readonly submitTransfer: Pick<SubmitTransfer, 'call'>;
  readonly saveNote: Pick<SaveNote, 'call'>;
  readonly records: SwapRecords;
  readonly pricing: PrivatePayPricing;
  readonly clock: { now(): number };
}

/** As it stood on the review. */
export interface ConfirmedPayment {
  readonly address: string;
  readonly amount: bigint;
  readonly payout: PrivatePayPayout;
  readonly quote: PrivatePayQuote;
  readonly note: string;
}

const tdUsd = VerifiedAssets.tdUsd;

/** Pays the bridge, which pays the payee. Once. */
export class PrivatePayDeposit {
  readonly #parts: PrivatePayDepositParts;

  constructor(parts: PrivatePayDepositParts) {
    this.#parts = parts;
  }

  /** Gives the order when there is something to follow: the payment has left, or may have. */
  async pay(pay: PrivatePayScope, confirmed: ConfirmedPayment): Promise<ProviderOrder | null> {
    const { getBalances, payment, pricing } = this.#parts;
    // Both are needed: one stops new questions about the price, the other makes answers already on
    // their way count for nothing. Otherwise the price could change under a payment in progress.
    pricing.stopRefresh();
    pricing.drop();
    pay.change({ paying: true, payFailure: null, notice: 'none' });
    // The balances may have changed since the review, and canReview below should judge by fresh
    // ones. If they can't be read, it judges by the last ones known.
    await loadFunds(pay, getBalances);
    if (!payment.session.isActive) {
      return null;
    }
    // Nothing has been opened yet, so it is enough to unlock the screen and let prices refresh
    // again.
    if (!pay.state.canReview) {
      pay.change({ paying: false });
      pricing.startRefresh();
      return null;
    }
    // An order that is still there after a changed price is used again. Opening another would
    // leave two orders for one bill.
    const order = pay.state.order ?? (await this.#open(pay, confirmed));
    const amount = order && this.#amountFor(pay, order, confirmed);
    return order && amount ? this.#send(pay, order, amount, confirmed) : null;
  }

  async #saveNote(txId: string, note: string): Promise<void> {
    // Without a transaction id there is nothing to attach the note to.
    if (note === '' || txId === '') {
      return;
    }
    const { payment, saveNote } = this.#parts;
    const { walletId } = payment.session;
    const saved = await saveNote.call(new SaveNoteParams({ note, txId, walletId }));
    // The payment has left by now, so a lost note is logged and must not make it look failed.
    if (!saved.ok) {
      AppLogger.w(`PrivatePay: note not saved (ignored): ${saved.failure.message}`);
    }
  }

  async #open(pay: PrivatePayScope, confirmed: ConfirmedPayment): Promise<ProviderOrder | null> {
    const { address, amount, payout, quote } = confirmed;
    const { payment, pricing, repository } = this.#parts;
    const opened = await repository.open({ address, amount, cost: quote.cost, payout });
    if (!payment.session.isActive) {
      return null;
    }
    // An order that was opened can still be unfit to pay, for instance over another amount. Only
    // one that passes gets into the state.
    const problem = opened.ok ? orderProblem(opened.value, amount) : opened.failure;
    if (!opened.ok || problem) {
      this.#stop(pay, problem);
      pricing.startRefresh();
      return null;
    }
    pay.change({ order: opened.value });
    return opened.value;
  }

  /** Null: the user has to read something first. */
  #amountFor(pay: PrivatePayScope, order: ProviderOrder, { quote }: ConfirmedPayment): bigint | null {
    const { clock, pricing } = this.#parts;
    // Compares the order with the cost that the user agreed to. Only 'send' lets money leave; the
    // other answers give null, after telling the user why.
    const check = checkOrderDeposit({
      decimals: tdUsd.decimals,
      now: clock.now(),
      order,
      reviewed: quote.cost,
    });
    if (check.kind === 'send') {
      return check.amount;
    }
    if (check.kind === 'tooLate') {
      // The order has to leave the state here, or the next attempt would take it up again.
      pay.change({ paying: false, order: null, notice: 'priceExpired' });
      // Has to come before requote, which does nothing while the question is the same as last
      // time: coin and amount haven't changed, only the price is too old.
      pricing.forget();
      pricing.requote(pay, { atOnce: true });
      pricing.startRefresh();
    } else if (check.amount > 0n) {
      // The order stays, and so does its price.
      pay.change({ paying: false, quote: quote.copyWith({ cost: check.amount }), notice: 'priceChanged' });
    } else {
      // An order without a usable price is no good for a second try, so the next attempt opens a
      // new one.
      pay.change({ order: null });
      this.#stop(pay, new WordedFailure(PrivatePayMessages.namesNoPrice));
      pricing.startRefresh();
    }
    return null;
  }

  async #send(
    pay: PrivatePayScope,
    order: ProviderOrder,
    amount: bigint,
    confirmed: ConfirmedPayment,
  ): Promise<ProviderOrder | null> {
    const { buildTransfer, payment, records, submitTransfer } = this.#parts;
    const { address, amount: asked, payout } = confirmed;
    // Names the bill by what the payee gets, not by the TDUSD deposit: the address, coin and
    // amount tell the wallet what this transfer is for.
    const bill = orderOf({ amount: asked, asset: { id: payout.key }, destination: address });
    // The money goes to the bridge's deposit address, not to the payee. The terms tie the transfer
    // to its order and to the latest time at which a deposit still makes sense.
    const built = buildTransfer.call({
      coin: CoinType.zano,
      asset: tdUsd,
      destination: order.depositAddress,
      amount,
      terms: { paysFor: records.keyOf(order), bill, until: latestDepositAt(order) },
    });
    if (!built.ok) {
      return this.#stop(pay, toldFailure(built.failure));
    }
    // If it can't be stored, nothing is sent: a payment that leaves without a record couldn't be
    // found again after a restart.
    if (!(await this.#writeDown(order, amount, confirmed))) {
      return this.#stop(pay, new WordedFailure(PrivatePayMessages.notStored));
    }
    // Storing took time, and the wallet may have been closed. The record is ended as cancelled, so
    // that the history doesn't wait for a deposit that never left.
    if (!payment.session.isActive) {
      await records.end(order, 'cancelled');
      return null;
    }
    // Handed to submitTransfer, which supplies the transaction ids. The note and the deposit are
    // saved side by side, so neither waits for the other.
    const record = async (txIds: string) => {
      const txId = firstTxId(txIds);
      // At once: after a wait, the notes can be those of another profile.
      await Promise.all([this.#saveNote(txId, confirmed.note), records.noteDeposit(order, txId, amount)]);
    };
    const sent = await submitTransfer.call({ payment, request: built.value, record });
    if (!sent) {
      return null; // The session has ended. The wallet's next opening tells it, and the history has the order.
    }
    payment.tellWhoLeft(sent.ok ? PrivatePayMessages.sent : toldFailure(sent.failure).localizedMessage());
    const deposit = records.depositFor(order);
    // A failed answer doesn't prove that nothing left. Unless the records say 'unsent', the
    // payment is followed like a successful one, as a retry could pay twice.
    if (sent.ok || deposit.kind !== 'unsent') {
      pay.change({ step: 'status', paying: false, paidCost: amount, deposit, statusFailure: null });
      return order;
    }
    // Here it is certain that nothing left, so the record is closed before the failure is shown.
    await records.end(order, 'cancelled');
    return this.#stop(pay, toldFailure(sent.failure));
  }

  /** Before anything leaves: whoever is cut short finds the payment again, and doesn't pay the bill twice. */
  async #writeDown(order: ProviderOrder, amount: bigint, { payout }: ConfirmedPayment): Promise<boolean> {
    const from = CuratedSwapAssets.byKey('TDUSD:ZANO');
    if (!from) {
      return false;
    }
    // Keeps the TDUSD amount that is really sent, which is the one from #amountFor and not the
    // quote's.
    const entry = order.copyWith({ amount, status: 'waiting' });
    try {
      await this.#parts.records.begin({ from, to: payout.asset }, entry);
      return true;
    } catch (error) {
      AppLogger.w(`PrivatePay: payment ${order.id} could not be written down, so nobody pays it: ${error}`);
      return false;
    }
  }

  /**
   * Returns null so that callers can end with it in one line. It unlocks the screen but leaves the
   * order and the price refresh to the caller.
   */
  #stop(pay: PrivatePayScope, failure: Failure | null): null {
    AppLogger.w(`PrivatePay: nothing was sent: ${failure?.message ?? 'unknown'}`);
    pay.change({ paying: false, payFailure: failure });
    return null;
  }
}
