import type { Asset } from '#/core/assets/asset';
import { type Failure, ValidationFailure } from '#/core/error/failures';
import { ArrivedPaymentFailure } from '#/core/error/transaction_errors';
import type { Payment } from '#/core/payments/payment';
import { AppLogger } from '#/core/utils/logger';
import type { BuildTransfer } from '#/features/send/domain/build_transfer';
import type { SubmitTransfer } from '#/features/send/domain/submit_transfer';
import { SwapStateMessages } from '#/l10n/swap_state_messages';
import { checkOrderDeposit } from '../../domain/orders/check_order_deposit';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import { SwapQuoteExpiredFailure } from '../../domain/orders/swap_quote_expired_failure';
import { firstTxId } from './first_tx_id';
import { mayHaveLeft } from './may_have_left';
import type { SwapRecords } from './swap_records';
import type { SwapScope } from './swap_scope';

export interface OrderDepositParts {
  readonly payment: Payment;
  readonly buildTransfer: Pick<BuildTransfer, 'call'>;
  readonly submitTransfer: Pick<SubmitTransfer, 'call'>;
  readonly records: SwapRecords;
  readonly clock: { now(): number };
}

interface DepositOrder {
  readonly order: ProviderOrder;
  readonly asset: Asset;
  /** What the user has confirmed. */
  readonly reviewed: bigint;
}

/** Pays an order from the open wallet, once. */
export class OrderDeposit {
  readonly #parts: OrderDepositParts;

  constructor(parts: OrderDepositParts) {
    this.#parts = parts;
  }

  /** Gives whether there is something to follow: the deposit has left, or may have. */
  async pay(swap: SwapScope, deposit: DepositOrder): Promise<boolean> {
    const { order } = deposit;
    swap.change({ status: 'depositing', order, failure: null, depositOutcomeUnknown: false });
    const amount = this.#amountOf(deposit);
    if (typeof amount !== 'bigint') {
      return this.#refuse(swap, order, amount);
    }
    const { buildTransfer, payment, records, submitTransfer } = this.#parts;
    const { coin } = swap.state;
    const built = buildTransfer.call({
      coin,
      asset: deposit.asset,
      destination: order.depositAddress,
      amount,
    });
    if (!built.ok) {
      return this.#refuse(swap, order, built.failure);
    }
    const record = (txIds: string, hasLeft: boolean) =>
      records.noteDeposit(order.id, firstTxId(txIds), amount, { hasLeft });
    const result = await submitTransfer.call({ payment, request: built.value, record });
    if (!result) {
      return false; // The session has ended, and the wallet's next opening tells it.
    }
    payment.tellWhoLeft(result.ok ? SwapStateMessages.depositSent : result.failure.localizedMessage());
    if (result.ok) {
      swap.change({ status: 'monitoring', depositTxId: firstTxId(result.value) });
      return true;
    }
    const { failure } = result;
    if (failure instanceof ArrivedPaymentFailure) {
      if (records.isOfOther(order.id, failure.txId)) {
        return this.#refuse(swap, order, failure);
      }
      await record(failure.txId, true);
      swap.change({ status: 'monitoring', depositTxId: firstTxId(failure.txId) });
      return true;
    }
    if (mayHaveLeft(failure)) {
      AppLogger.w(`UnifiedSwap: no answer to the deposit for order ${order.id}: ${failure.message}`);
      swap.change({ status: 'monitoring', depositTxId: '', depositOutcomeUnknown: true });
      return true;
    }
    return this.#refuse(swap, order, failure);
  }

  #amountOf({ asset, order, reviewed }: DepositOrder): bigint | Failure {
    if (order.depositExtraId.trim() !== '') {
      return new ValidationFailure(SwapStateMessages.needsMemo, 'depositExtraId');
    }
    const now = this.#parts.clock.now();
    const check = checkOrderDeposit({ decimals: asset.decimals, now, order, reviewed });
    switch (check.kind) {
      case 'tooLate':
        return new SwapQuoteExpiredFailure();
      case 'amountChanged':
        return new SwapDepositAmountChangedFailure(asset, reviewed, check.amount);
      default:
        return check.amount;
    }
  }

  #refuse(swap: SwapScope, order: ProviderOrder, failure: Failure): false {
    AppLogger.w(`UnifiedSwap: deposit for order ${order.id} was not sent: ${failure.message}`);
    swap.change({ status: 'depositFailed', order, depositTxId: '', failure });
    return false;
  }
}
