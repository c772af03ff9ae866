/*
 * Checks a provider's order against what the user reviewed, pays it from the open wallet and sets
 * the swap's status to match. The status goes from 'depositing' to 'monitoring' or
 * 'depositFailed'; when submitting gives no result, it is left as it is. After submitting, the
 * stored deposit record decides whether a failed result may be refused, since a failure alone
 * doesn't prove that nothing has left.
 */
import type { Asset } from '#/core/assets/asset';
import { type Failure, ValidationFailure } from '#/core/error/failures';
import type { BuildTransfer } from '#/core/payments/build_transfer';
import { firstTxId } from '#/core/payments/first_tx_id';
import { hasPaidIt } from '#/core/payments/has_paid_it';
import type { Payment } from '#/core/payments/payment';
import type { SubmitTransfer } from '#/core/payments/submit_transfer';
import { toldFailure } from '#/core/session/told_failure';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { AppLogger } from '#/core/utils/logger';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { bringsLess, type ReviewedSwap } from '../../domain/orders/brings_less';
import { checkOrderDeposit, latestDepositAt } from '../../domain/orders/check_order_deposit';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { swapBill } from '../../domain/orders/swap_bill';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { SwapOrderClosedFailure } from '../../domain/orders/swap_order_closed_failure';
import { SwapPayoutChangedFailure } from '../../domain/orders/swap_payout_changed_failure';
import { SwapQuoteExpiredFailure } from '../../domain/orders/swap_quote_expired_failure';
import type { SwapRecords } from './swap_records';
import type { SwapScope } from './swap_scope';

export interface OrderDepositParts {
  readonly payment: Payment;
  readonly buildTransfer: Pick<BuildTransfer, 'call'>;
  readonly submitTransfer: Pick<SubmitTransfer, 'call'>;
  readonly records: SwapRecords;
  readonly clock: { now(): number };
}

/** Pays an order from the open wallet, once. */
export class OrderDeposit {
  readonly #parts: OrderDepositParts;

  constructor(parts: OrderDepositParts) {
    this.#parts = parts;
  }

  /** Gives whether there is something to follow: the deposit has left, or may have. */
  async pay(swap: SwapScope, order: ProviderOrder, reviewed: ReviewedSwap): Promise<boolean> {
    swap.change({ status: 'depositing', order, failure: null });
    const { coin, from, to } = swap.state;
    const asset = swapFormattingAsset(from);
    const amount = this.#amountOf(order, reviewed, { asset, to });
    // A bigint is the amount to pay, anything else is the reason not to pay.
    if (typeof amount !== 'bigint') {
      return this.#refuse(swap, order, amount);
    }
    const { buildTransfer, payment, records, submitTransfer } = this.#parts;
    const bill = swapBill({ from, to }, amount);
    // The order's key in the records, the bill and the latest time for a deposit travel with the
    // transfer, so they are settled before anything is submitted.
    const terms = { paysFor: records.keyOf(order), bill, until: latestDepositAt(order) };
    const built = buildTransfer.call({ coin, asset, destination: order.depositAddress, amount, terms });
    if (!built.ok) {
      return this.#refuse(swap, order, built.failure);
    }
    // Used by the submitting step and again below, so both write the same amount and the first
    // transaction id under this order.
    const record = (txIds: string) => records.noteDeposit(order, firstTxId(txIds), amount);
    const result = await submitTransfer.call({ payment, request: built.value, record });
    if (!result) {
      return false; // The session has ended, and the wallet's next opening tells it.
    }
    payment.tellWhoLeft(
      result.ok ? SwapOrderMessages.depositWasSent : toldFailure(result.failure).localizedMessage(),
    );
    // A failure can still mean that the order has been paid, and then it carries the transaction
    // id. That id is written down before the records are asked, or they could still call the
    // deposit unsent.
    if (!result.ok && hasPaidIt(result.failure)) {
      await record(result.failure.txId);
    }
    const deposit = records.depositFor(order);
    // Only a failure whose record says 'unsent' is a refusal. With any other record the swap is
    // followed despite the failure, because offering to pay again could pay twice.
    if (!result.ok && deposit.kind === 'unsent') {
      return this.#refuse(swap, order, result.failure);
    }
    swap.change({ status: 'monitoring', deposit });
    return true;
  }

  /**
   * Gives the amount to send, or the first reason against it: a memo, a closed order, a deadline,
   * another amount, a smaller payout.
   */
  #amountOf(
    order: ProviderOrder,
    reviewed: ReviewedSwap,
    { asset, to }: { readonly asset: Asset; readonly to: SwapAsset },
  ): bigint | Failure {
    // The transfer built in pay() takes an address and an amount but no extra id, so an order that
    // needs one is refused here.
    if (order.depositExtraId.trim() !== '') {
      return new ValidationFailure(SwapFailureMessages.needsMemo, 'depositExtraId');
    }
    if (order.status !== 'waiting') {
      return new SwapOrderClosedFailure();
    }
    const now = this.#parts.clock.now();
    const check = checkOrderDeposit({ decimals: asset.decimals, now, order, reviewed: reviewed.amount });
    if (check.kind === 'tooLate') {
      return new SwapQuoteExpiredFailure();
    }
    if (check.kind === 'amountChanged') {
      return new SwapDepositAmountChangedFailure(asset, reviewed.amount, check.amount);
    }
    const received = swapFormattingAsset(to);
    // Payouts are compared with the decimals of the asset received, not those of the deposit.
    // Amounts that aren't known become 0n only for the failure's text.
    if (bringsLess(order, reviewed, received.decimals)) {
      const payout = { asset: received, reviewed: reviewed.amountTo ?? 0n, now: order.amountTo ?? 0n };
      return new SwapPayoutChangedFailure(asset, check.amount, payout);
    }
    return check.amount;
  }

  /**
   * Gives false so that pay() can return it directly. The order stays in the state beside the
   * failure, where a later retry finds it.
   */
  #refuse(swap: SwapScope, order: ProviderOrder, failure: Failure): false {
    AppLogger.w(`UnifiedSwap: deposit for order ${order.id} was not sent: ${failure.message}`);
    swap.change({ status: 'depositFailed', order, failure });
    return false;
  }
}
