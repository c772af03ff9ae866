/*
 * Carries a confirmed swap within Zano from its quote to its result, with the swap's state as the
 * place where each step leaves its outcome. A stale or mismatched quote is replaced first, then
 * the funds are checked, a proposal is generated and accepted. Around the acceptance the records
 * hold a mark for the bill, which stays if nobody knows whether the swap went through and stops
 * the same bill from being paid again. Most ways out lead back to the form or the review with a
 * reason.
 */
import type { AssetBalance } from '#/core/assets/asset_balance';
import { type Failure, WordedFailure } from '#/core/error/failures';
import { RepeatedPaymentFailure } from '#/core/error/transaction_errors';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { mayHaveLeft } from '#/core/payments/may_have_left';
import type { Payment } from '#/core/payments/payment';
import { toldFailure } from '#/core/session/told_failure';
import { AppLogger } from '#/core/utils/logger';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { isAgreedSwapAmount } from '../../domain/amounts/is_agreed_swap_amount';
import type { SwapQuote } from '../../domain/native/swap_quote';
import { swapBill } from '../../domain/orders/swap_bill';
import { SwapPayoutChangedFailure } from '../../domain/orders/swap_payout_changed_failure';
import type { AcceptSwap } from '../../domain/use_cases/accept_swap';
import type { GenerateSwapProposal } from '../../domain/use_cases/generate_swap_proposal';
import type { UnifiedSwapState } from '../unified_swap_state';
import { backToForm } from './back_to_form';
import { nativeSwapFundsProblem } from './native_swap_funds_problem';
import type { SwapQuoting } from './swap_quoting';
import type { SwapRecords } from './swap_records';
import type { SwapScope } from './swap_scope';

export interface NativeSwapParts {
  readonly payment: Payment;
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly generateProposal: Pick<GenerateSwapProposal, 'call'>;
  readonly acceptSwap: Pick<AcceptSwap, 'call'>;
  readonly records: SwapRecords;
  readonly quoting: Pick<SwapQuoting, 'ask'>;
  readonly clock: { now(): number };
}

/** A swap within Zano: both sides move in one transaction, or none does. */
export class NativeSwap {
  readonly #parts: NativeSwapParts;

  constructor(parts: NativeSwapParts) {
    this.#parts = parts;
  }

  async confirm(swap: SwapScope): Promise<void> {
    const { from, nativeQuote: reviewed, to } = swap.state;
    // Without a reviewed quote this is null, which counts as not timely and leads to the words
    // about an expired quote. Only a quote that is still valid but for another amount gets the
    // other words.
    const isTimely = reviewed && !reviewed.isExpired(this.#parts.clock.now());
    const quote =
      isTimely && isForAmount(swap.state)
        ? reviewed
        : await this.#quoteAnew(
            swap,
            isTimely ? SwapFailureMessages.quoteForOtherAmount : SwapFailureMessages.quoteExpired,
          );
    // The state already says why, since #quoteAnew has written it.
    if (!quote) {
      return;
    }
    const { acceptSwap, generateProposal, payment, records } = this.#parts;
    const bill = swapBill({ from, to }, quote.sendAmount);
    // A mark left by an earlier try means that its outcome is unknown. This has to be asked before
    // beginNative sets the mark for the present try.
    if (records.isUnanswered(bill)) {
      swap.change(backToForm(new RepeatedPaymentFailure('the last swap may be done', true)));
      // With the session over the message may go unread, so the mark stays and the next try is
      // stopped again.
      if (payment.session.isActive) {
        await records.endNative(bill); // Whoever has read it may well swap twice.
      }
      return;
    }
    swap.change({ status: 'creating', failure: null, quoteError: null });
    // Comes before the proposal, so a shortage that the balances already show is told without
    // generating one.
    const problem = await this.#fundsProblem(quote);
    if (problem !== null) {
      swap.change({ status: 'form', quoteError: problem });
      return;
    }
    const proposal = await generateProposal.call({ quote });
    if (!proposal.ok) {
      swap.change(await this.#refusedBy(proposal.failure, quote));
      return;
    }
    const record = (txId: string) => records.writeNative({ from, to }, quote, txId);
    await records.beginNative(bill); // Its answer can be cut off by a lock, or the end of the app.
    const result = await acceptSwap.call({ payment, proposal: proposal.value, record });
    // The mark goes only when the outcome is certain: success, a failure after which nothing can
    // have left, or no result while the payment is known to be unsent. In the remaining cases it
    // stays, and the next confirm of this bill ends at the isUnanswered check.
    if (result ? result.ok || !mayHaveLeft(result.failure) : payment.isUnsent) {
      await records.endNative(bill);
    }
    if (!result) {
      return; // The wallet's next opening tells what became of it.
    }
    payment.tellWhoLeft(
      result.ok ? SwapOrderMessages.swapDone : toldFailure(result.failure).localizedMessage(),
    );
    // The transaction id together with a null order is what SwapDepositView takes for a finished
    // native swap. After a failure that may have sent something, backToForm also clears the amount
    // and the quotes.
    swap.change(
      result.ok
        ? { status: 'completed', nativeTxId: result.value.txId, order: null }
        : backToForm(toldFailure(result.failure)),
    );
  }

  /** Null: the user has to read something first. Who gets no less than was reviewed has read all. */
  async #quoteAnew(swap: SwapScope, why: string): Promise<SwapQuote | null> {
    const { nativeQuote: reviewed } = swap.state;
    swap.change({ status: 'confirming', failure: new WordedFailure(why) });
    await this.#parts.quoting.ask(swap, { afterRateSwitch: true });
    // Read again on purpose: ask puts its quote into the state, while the one called reviewed was
    // taken out before and is still the old one.
    const { nativeQuote: quote, quoteError } = swap.state;
    if (!quote || !isForAmount(swap.state)) {
      swap.change({
        status: 'form',
        failure: null,
        quoteError: quoteError ?? SwapFailureMessages.notStarted,
      });
      return null;
    }
    const { pair, receiveAmount: now, sendAmount } = quote;
    // If 100 was reviewed, 99 goes back to the review with both amounts, while 100 or 101 goes on
    // without asking. The amount to send was already matched by isForAmount.
    if (reviewed && now < reviewed.receiveAmount) {
      const payout = { asset: pair.to, reviewed: reviewed.receiveAmount, now };
      const failure = new SwapPayoutChangedFailure(pair.from, sendAmount, payout);
      swap.change({ status: 'review', failure });
      return null;
    }
    return quote;
  }

  /**
   * Only a lack of money gets the closer look. If the balances show no shortage although the
   * proposal was refused for it, the user is told that recent funds are still confirming.
   */
  async #refusedBy(failure: Failure, quote: SwapQuote): Promise<Partial<UnifiedSwapState>> {
    if (!isNotEnoughMoneyError(`${failure.message}`)) {
      return backToForm(toldFailure(failure));
    }
    AppLogger.w(`Native swap proposal refused: ${failure.message}`);
    const quoteError = (await this.#fundsProblem(quote)) ?? SwapFailureMessages.recentFundsConfirming;
    return { status: 'form', failure, quoteError };
  }

  /**
   * Balances that can't be loaded are passed on as null, which leaves it to nativeSwapFundsProblem
   * what to make of them.
   */
  async #fundsProblem({ pair, sendAmount: amount }: SwapQuote): Promise<string | null> {
    const result = await this.#parts.getBalances.call();
    const balances: ReadonlyMap<string, AssetBalance> | null = result.ok ? result.value : null;
    return nativeSwapFundsProblem({ amount, asset: pair.from, balances, fee: ZanoProtocol.feeAtomic });
  }
}

/**
 * False if either the amount or the quote is missing, so the caller asks for a new quote or stops.
 */
function isForAmount({ amountAtomic: asked, nativeQuote: quote }: UnifiedSwapState): boolean {
  return (
    asked !== null &&
    quote !== null &&
    isAgreedSwapAmount({ asked, decimals: quote.pair.from.decimals, offered: quote.sendAmount })
  );
}

/**
 * Accepts both spellings in upper or lower case, anywhere in the message: "NOT_ENOUGH_MONEY"
 * matches, and so does "Error: not enough money".
 */
function isNotEnoughMoneyError(message: string): boolean {
  return /not_enough_money|not enough money/i.test(message);
}
