import type { Failure } from '#/core/error/failures';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import type { PaymentStanding } from '#/core/wallet/payments/payment_under_way';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import { Value } from '#/toolkit/value';
import type { PrivatePayPayout } from '../domain/private_pay_payout';
import type { PrivatePayQuote } from '../domain/private_pay_quote';
import { type PrivatePayResolution, PrivatePayTarget } from '../domain/private_pay_resolution';

export type PrivatePayStep = 'form' | 'review' | 'status';

/** What has happened to the price since the user read it. */
export type PrivatePayNotice = 'none' | 'priceChanged' | 'priceExpired';

/** Why nothing can be reviewed yet, the first thing first. */
export type PrivatePayBlocker =
  | 'none'
  | 'recipient'
  | 'refused'
  | 'token'
  | 'amount'
  | 'quoting'
  | 'quoteFailed'
  /** Nobody knows yet what there is to spend. */
  | 'balance'
  | 'tdusd'
  | 'zano';

interface PrivatePayForm {
  readonly step: PrivatePayStep;
  readonly recipientInput: string;
  readonly resolution: PrivatePayResolution | null;
  readonly payout: PrivatePayPayout | null;
  /** In the payout's units. */
  readonly amountInput: string;
  /** What can be spent of both. */
  readonly tdusdBalance: bigint | null;
  readonly zanoBalance: bigint | null;
  /** What is there and must confirm first. */
  readonly tdusdLocked: bigint;
  readonly zanoLocked: bigint;
  readonly quote: PrivatePayQuote | null;
  readonly quoting: boolean;
  readonly quoteFailure: Failure | null;
  readonly notice: PrivatePayNotice;
}

interface PrivatePayProgress {
  readonly paying: boolean;
  /** Why nothing was sent. */
  readonly payFailure: Failure | null;
  /** Stays after a failed try, for the next one to pay. */
  readonly order: ProviderOrder | null;
  /** What was sent, in tdUSD. */
  readonly paidCost: bigint | null;
  /** What the wallet says of it. */
  readonly deposit: PaymentStanding;
  /** Why the last question about the order got no answer. */
  readonly statusFailure: Failure | null;
}

export class PrivatePayState extends Value<PrivatePayForm & PrivatePayProgress> {
  static readonly initial = new PrivatePayState({
    step: 'form',
    recipientInput: '',
    resolution: null,
    payout: null,
    amountInput: '',
    tdusdBalance: null,
    zanoBalance: null,
    tdusdLocked: 0n,
    zanoLocked: 0n,
    quote: null,
    quoting: false,
    quoteFailure: null,
    notice: 'none',
    paying: false,
    payFailure: null,
    order: null,
    paidCost: null,
    deposit: { kind: 'unsent', txId: '' },
    statusFailure: null,
  });

  get target(): PrivatePayTarget | null {
    return this.resolution instanceof PrivatePayTarget ? this.resolution : null;
  }

  /** Above zero. */
  get amount(): bigint | null {
    return this.payout?.amountFromDecimal(this.amountInput) || null;
  }

  /** The price of just this amount. */
  get currentQuote(): PrivatePayQuote | null {
    return this.quote?.amount === this.amount ? this.quote : null;
  }

  get blocker(): PrivatePayBlocker {
    if (!this.resolution) {
      return 'recipient';
    }
    if (!this.target) {
      return 'refused';
    }
    if (!this.payout) {
      return 'token';
    }
    if (this.amount === null) {
      return 'amount';
    }
    const { currentQuote, quoteFailure, tdusdBalance, zanoBalance } = this;
    if (!currentQuote) {
      return quoteFailure ? 'quoteFailed' : 'quoting';
    }
    if (tdusdBalance === null || zanoBalance === null) {
      return 'balance';
    }
    if (tdusdBalance < currentQuote.cost) {
      return 'tdusd';
    }
    return zanoBalance < ZanoProtocol.feeAtomic ? 'zano' : 'none';
  }

  /** There would be enough for the fee if it weren't locked for some minutes, as the change of the last payment is. */
  get isFeeLocked(): boolean {
    const { blocker, zanoBalance, zanoLocked } = this;
    return blocker === 'zano' && (zanoBalance ?? 0n) + zanoLocked >= ZanoProtocol.feeAtomic;
  }

  get canReview(): boolean {
    return this.blocker === 'none';
  }

  get canConfirm(): boolean {
    return this.step === 'review' && this.canReview && !this.paying;
  }

  get status(): SwapOrderStatus {
    return this.order?.status ?? 'waiting';
  }

  /** It may have left, and the bridge hasn't seen it. */
  get isDepositInDoubt(): boolean {
    return this.deposit.kind === 'leaving' && this.status === 'waiting';
  }

  get isPaid(): boolean {
    return this.status === 'success';
  }

  get hasFailed(): boolean {
    return SwapOrderStatus.isTerminal(this.status) && !this.isPaid;
  }
}
