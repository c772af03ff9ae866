/*
 * Pays a bridge deposit and turns its result into an order to follow or a way back. While
 * executeDeposit runs, it hands over the order's id through a callback, and the order is put on
 * record as 'waiting'. Afterwards a success is noted and followed, an unclear result is kept on
 * screen as an order, and another failure ends the record and returns to the review or the form.
 */
import type { Asset } from '#/core/assets/asset';
import { WordedFailure } from '#/core/error/failures';
import type { Payment } from '#/core/payments/payment';
import { toldFailure } from '#/core/session/told_failure';
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { AppLogger } from '#/core/utils/logger';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import {
  BridgeDepositBelowMarketFailure,
  BridgeDepositUncertainFailure,
} from '../../domain/bridge/bridge_deposit_failures';
import { ProviderOrder } from '../../domain/orders/provider_order';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { bridgeProviderId } from '../../domain/swap_provider';
import type { ExecuteBridgeDeposit } from '../../domain/use_cases/execute_bridge_deposit';
import { backToForm } from './back_to_form';
import { exactAmountTo } from './exact_amount_to';
import type { SwapRecords } from './swap_records';
import type { SwapScope } from './swap_scope';

export interface BridgeDepositStepParts {
  readonly payment: Payment;
  readonly executeDeposit: Pick<ExecuteBridgeDeposit, 'call'>;
  readonly records: SwapRecords;
}

interface ConfirmedDeposit {
  readonly asset: Asset;
  readonly amount: bigint;
  readonly quote: ProviderQuote;
  readonly acceptedBridgeValue: bigint | null;
}

/** The wallet pays the dollar bridge itself, and the payment makes the order. */
export class BridgeDepositStep {
  readonly #parts: BridgeDepositStepParts;

  constructor(parts: BridgeDepositStepParts) {
    this.#parts = parts;
  }

  /** Gives whether there is something to follow. */
  async pay(swap: SwapScope, confirmed: ConfirmedDeposit): Promise<boolean> {
    const { acceptedBridgeValue, amount, asset, quote } = confirmed;
    const { executeDeposit, payment, records } = this.#parts;
    const { amountSide, destinationAddress, from, to } = swap.state;
    const destination = destinationAddress.trim();
    // Builds the same order for each stage, so that only id, status, spent amount and hash can
    // differ. Null for the spent amount falls back to the confirmed one.
    const orderOf = (id: string, status: SwapOrderStatus, spent: bigint | null, depositHash: string) =>
      new ProviderOrder({
        provider: bridgeProviderId,
        id,
        status,
        amount: spent ?? amount,
        amountTo: quote.amountTo,
        payoutAddress: destination,
        depositHash,
      });
    // Set before the record is written, so that an order whose writing failed halfway is ended as
    // well.
    let begun: ProviderOrder | null = null;
    let isStored = true;
    const onOrder = async (id: string) => {
      begun = orderOf(id, 'waiting', null, '');
      // The error goes on to executeDeposit, which must not take the order as stored. The flag is
      // kept for the end, where it replaces the failure's words with those about storing.
      try {
        await records.begin({ from, to }, begun);
      } catch (error) {
        isStored = false;
        throw error;
      }
    };
    swap.change({ status: 'creating', failure: null, quoteError: null });
    const result = await executeDeposit.call({
      from,
      to,
      amount,
      exactOutput: exactAmountTo(quote, amountSide),
      destination,
      spendAsset: asset,
      acceptedBridgeValue,
      payment,
      onOrder,
    });
    payment.tellWhoLeft(
      result.ok ? SwapOrderMessages.depositWasSent : toldFailure(result.failure).localizedMessage(),
    );
    if (result.ok) {
      const { orderId, spentAmount, txId } = result.value;
      const order = orderOf(orderId, 'confirming', spentAmount, txId);
      // The records come first and the state last: the deposit shown is read back from the records
      // after it was noted there.
      await records.noteDeposit(order, txId, spentAmount ?? amount);
      await records.follow(order, null);
      swap.change({ status: 'monitoring', order, deposit: records.depositFor(order) });
      return true;
    }
    const { failure } = result;
    // The money may have left, so this counts as something to follow. Going back to the form would
    // invite a second payment, and ending the record would lose the order. A missing transaction
    // id is noted as an empty string.
    if (failure instanceof BridgeDepositUncertainFailure) {
      const { orderId, txId } = failure;
      AppLogger.w(`UnifiedSwap: no answer to the bridge deposit ${orderId}`);
      const order = orderOf(orderId, 'waiting', null, '');
      await records.noteDeposit(order, txId ?? '', amount);
      swap.change({ status: 'monitoring', order, deposit: records.depositFor(order) });
      return true;
    }
    // From here on the failure is not an uncertain one, so an order that was begun can be closed.
    // If the callback never ran, there is nothing to end.
    if (begun !== null) {
      await records.end(begun, 'cancelled');
    }
    // A low bridge value goes back to the review with its failure, where the quote still stands.
    // The rest goes to the form.
    if (failure instanceof BridgeDepositBelowMarketFailure) {
      swap.change({ status: 'review', failure });
    } else {
      swap.change(backToForm(isStored ? failure : new WordedFailure(SwapFailureMessages.notStored)));
    }
    return false;
  }
}
