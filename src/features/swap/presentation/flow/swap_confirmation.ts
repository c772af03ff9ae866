/*
 * Takes a swap from the form over the review to an order that is paid here or waits for a deposit
 * from elsewhere, and pays again after a failed deposit. A confirmed swap goes to the native flow,
 * to the bridge step or to a provider's order, which is written down before anybody pays it.
 * Confirming, retrying and accepting a new amount share one busy flag, and their work tells
 * whether the monitor should follow the order. Two consents are kept between calls: the amounts
 * agreed for an order, and a bridge price below market.
 */
import { WordedFailure } from '#/core/error/failures';
import type { ScreenSession } from '#/core/session/screen_session';
import { toldFailure } from '#/core/session/told_failure';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { AppLogger } from '#/core/utils/logger';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { moreExactAmount } from '../../domain/amounts/more_exact_amount';
import { BridgeDepositBelowMarketFailure } from '../../domain/bridge/bridge_deposit_failures';
import type { ReviewedSwap } from '../../domain/orders/brings_less';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { SwapDepositAmountChangedFailure } from '../../domain/orders/swap_deposit_amount_changed_failure';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { SwapAddressValidator } from '../../domain/swap_address_validator';
import type { CreateProviderSwap } from '../../domain/use_cases/create_provider_swap';
import { backToForm } from './back_to_form';
import type { BridgeDepositStep } from './bridge_deposit_step';
import { depositBlocker } from './deposit_checks';
import { exactAmountTo } from './exact_amount_to';
import type { NativeSwap } from './native_swap';
import type { OrderDeposit } from './order_deposit';
import type { SwapOrderMonitor } from './swap_order_monitor';
import type { SwapQuoting } from './swap_quoting';
import type { SwapRecords } from './swap_records';
import type { SwapScope } from './swap_scope';

export interface SwapConfirmationParts {
  readonly session: ScreenSession;
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly createOrder: Pick<CreateProviderSwap, 'call'>;
  readonly quoting: Pick<SwapQuoting, 'ask' | 'isOld'>;
  readonly native: NativeSwap;
  readonly bridge: BridgeDepositStep;
  readonly deposit: OrderDeposit;
  readonly monitor: SwapOrderMonitor;
  readonly records: SwapRecords;
}

/** What stood there when the user confirmed. */
interface Confirmed {
  readonly amount: bigint;
  readonly quote: ProviderQuote;
}

/**
 * Ties the reviewed amounts to one order, so that retry() can tell whether they belong to the
 * order in the state.
 */
interface Agreed extends ReviewedSwap {
  readonly orderId: string;
}

/** From the user's yes to an order that is paid, or waits for somebody to pay it. */
export class SwapConfirmation {
  readonly #parts: SwapConfirmationParts;
  #isBusy = false;
  /** What the user has agreed to. */
  #agreed: Agreed | null = null;
  /**
   * Kept together with the deposit amount it was accepted for. A new review, a return to the form
   * and forget() drop it.
   */
  #acceptedPrice: { readonly depositAmount: bigint; readonly bridgeValue: bigint } | null = null;

  constructor(parts: SwapConfirmationParts) {
    this.#parts = parts;
  }

  /** Nothing that was accepted before counts for the next swap. */
  forget(): void {
    this.#agreed = null;
    this.#acceptedPrice = null;
  }

  async review(swap: SwapScope): Promise<void> {
    // A function, because it is asked again after the quotes were renewed. By then the form may
    // have changed, or other work may have begun.
    const isReady = () => !this.#isBusy && swap.state.status === 'form' && swap.state.canConfirm;
    if (!isReady()) {
      return;
    }
    if (this.#parts.quoting.isOld) {
      await this.#renewQuotes(swap);
      if (!isReady()) {
        return;
      }
    }
    // An onboard swap skips the review, which is why confirm() also accepts the status 'form'.
    if (swap.state.direction === 'onboard') {
      await this.confirm(swap);
      return;
    }
    // Each review asks anew whether a price below market is fine.
    this.#acceptedPrice = null;
    swap.change({ status: 'review', quoteError: null, failure: null });
  }

  async edit(swap: SwapScope): Promise<void> {
    if (swap.state.status === 'review') {
      this.#acceptedPrice = null;
      swap.change({ status: 'form', failure: null });
      // The form is back before the quotes are renewed, so the user doesn't wait for them to edit.
      if (this.#parts.quoting.isOld) {
        await this.#renewQuotes(swap);
      }
    }
  }

  async confirm(swap: SwapScope): Promise<void> {
    // Amount and quote are read before anything is awaited and handed on from here, so quotes that
    // arrive later don't change what is ordered.
    const { amountAtomic: amount, canConfirm, route, selectedQuote: quote, status } = swap.state;
    if ((status !== 'form' && status !== 'review') || !canConfirm || amount === null || !quote) {
      return;
    }
    await this.#once(swap, async () => {
      if (route === 'native') {
        await this.#parts.native.confirm(swap);
        // False keeps the monitor of provider orders away from a native swap.
        return false;
      }
      return this.#begin(swap, { amount, quote });
    });
  }

  /**
   * `amount` has to equal the bridge value in the failure that stands now, so a yes to an earlier
   * price does nothing. The swap is then confirmed from the start, with the accepted price at
   * hand.
   */
  async acceptBelowMarket(swap: SwapScope, amount: bigint): Promise<void> {
    const { failure, status } = swap.state;
    if (
      status === 'review' &&
      failure instanceof BridgeDepositBelowMarketFailure &&
      failure.bridgeValue === amount
    ) {
      const { bridgeValue, depositAmount } = failure;
      this.#acceptedPrice = { bridgeValue, depositAmount };
      await this.confirm(swap);
    }
  }

  /**
   * Uses the amounts agreed for this very order. If there are none, as after forget(), the order's
   * own amounts count as agreed.
   */
  async retry(swap: SwapScope): Promise<void> {
    const { canRetryDeposit, order } = swap.state;
    if (canRetryDeposit && order) {
      // An order of before names its amounts beside the button.
      const agreed = this.#agreed?.orderId === order.id ? this.#agreed : agreedTo(order);
      await this.#once(swap, () => this.#payIfOpen(swap, agreed));
    }
  }

  async acceptAmount(swap: SwapScope, amount: bigint): Promise<void> {
    const { canAcceptDepositAmount, failure, order } = swap.state;
    if (
      canAcceptDepositAmount &&
      failure instanceof SwapDepositAmountChangedFailure &&
      failure.orderAmount === amount &&
      order
    ) {
      await this.#once(swap, () => {
        // Set inside the guarded work, so a tap that is ignored because something else runs
        // doesn't replace the agreement that work relies on.
        this.#agreed = agreedTo(order);
        return this.#payIfOpen(swap, this.#agreed);
      });
    }
  }

  #renewQuotes(swap: SwapScope): Promise<void> {
    return this.#parts.quoting.ask(swap, { afterRateSwitch: true });
  }

  /** A second tap does nothing. What `work` leaves to be followed is. */
  async #once(swap: SwapScope, work: () => Promise<boolean>): Promise<void> {
    if (this.#isBusy) {
      return;
    }
    this.#isBusy = true;
    let isToFollow = false;
    try {
      isToFollow = await work();
    } finally {
      // Released when the work throws too, and before the order is followed. Otherwise a retry
      // would be ignored for as long as follow() runs.
      this.#isBusy = false;
    }
    // Read after the work, since that is what puts a new order into the state.
    const { order } = swap.state;
    if (isToFollow && order) {
      await this.#parts.monitor.follow(swap, order);
    }
  }

  async #begin(swap: SwapScope, confirmed: Confirmed): Promise<boolean> {
    const { amount, quote } = confirmed;
    const { direction, from, isInboundBridgeDeposit, refundAddress } = swap.state;
    const isPaidHere = direction === 'offboard';
    swap.change({ status: isPaidHere ? 'confirming' : 'creating', failure: null, quoteError: null });
    // A swap paid here has its funds and its destination checked. Otherwise the wallet pays
    // nothing, and only a refund address that was filled in is looked at; an empty one passes.
    if (isPaidHere) {
      if (!(await this.#canPay(swap, amount))) {
        return false;
      }
    } else if (refundAddress.trim() !== '' && !(await mayBePaid(from, refundAddress))) {
      const quoteError = SwapFailureMessages.invalidRefundAddress(from.displayTicker);
      swap.change({ status: 'form', quoteError });
      return false;
    }
    // The checks above take time in which the session can end. Past this line an order is made or
    // money moves.
    if (!this.#parts.session.isActive) {
      return false;
    }
    if (isPaidHere && isInboundBridgeDeposit) {
      const accepted = this.#acceptedPrice;
      // The accepted price holds for the same deposit only: accepted for 100n, it counts for 100n,
      // while 101n passes null and has no consent.
      const acceptedBridgeValue = accepted?.depositAmount === amount ? accepted.bridgeValue : null;
      const asset = swapFormattingAsset(from);
      return this.#parts.bridge.pay(swap, { amount, asset, quote, acceptedBridgeValue });
    }
    return this.#order(swap, confirmed);
  }

  /** What can refuse the swap does so before there is an order. */
  async #canPay(swap: SwapScope, amount: bigint): Promise<boolean> {
    // What the user has to correct in the form, the amount or the address, leads back there. Other
    // failures return to the review, from where the swap can be confirmed again.
    const { getBalances, session } = this.#parts;
    const { destinationAddress, from, to, walletAddress } = swap.state;
    const asset = swapFormattingAsset(from);
    const result = await getBalances.call();
    if (!result.ok) {
      swap.change({ status: 'review', failure: toldFailure(result.failure) });
      return false;
    }
    const balances = result.value;
    // Only unlocked funds count. An asset without an entry has 0n here, so unlike a failed reading
    // it refuses the swap.
    if ((balances.get(asset.id)?.unlocked ?? 0n) < amount) {
      swap.change({ status: 'form', quoteError: SwapFailureMessages.notEnough(asset.ticker) });
      return false;
    }
    // Gets the balances just read, so both checks judge the same figures.
    const failure = await depositBlocker(session.wallet, { address: walletAddress, amount, asset, balances });
    if (failure) {
      swap.change({ status: 'review', failure });
      return false;
    }
    if (!(await mayBePaid(to, destinationAddress))) {
      swap.change({ status: 'form', quoteError: SwapFormMessages.xSwapInvalidAddress(to.displayTicker) });
      return false;
    }
    return true;
  }

  async #order(swap: SwapScope, { amount, quote }: Confirmed): Promise<boolean> {
    const { createOrder, deposit, records, session } = this.#parts;
    const { state } = swap;
    const { amountSide, direction, from, memoRequired, to, walletAddress } = state;
    const isPaidHere = direction === 'offboard';
    swap.change({ status: 'creating' });
    // Refunds go to this wallet when it pays, else to what the user typed. Left empty, that is
    // null for the provider and an empty text for the records.
    const refundAddress = isPaidHere ? walletAddress : state.refundAddress.trim();
    const created = await createOrder.call({
      provider: quote.provider,
      from,
      to,
      amount,
      amountTo: exactAmountTo(quote, amountSide),
      rateType: quote.rateType,
      withdrawalAddress: isPaidHere ? state.destinationAddress.trim() : walletAddress,
      withdrawalExtraId: isPaidHere && memoRequired ? state.destinationMemo.trim() : null,
      refundAddress: refundAddress || null,
    });
    if (!created.ok) {
      swap.change(backToForm(created.failure));
      return false;
    }
    const order = created.value;
    // The order exists at the provider by now, but it is neither stored nor put into the state.
    if (!session.isActive) {
      AppLogger.i(`UnifiedSwap: order ${order.id} came too late, so nobody pays it`);
      return false;
    }
    // Somebody else will pay to this address, so it is checked before the state offers it to the
    // user.
    if (!isPaidHere && !(await mayBePaid(from, order.depositAddress))) {
      swap.change(backToForm(new WordedFailure(SwapFailureMessages.wrongDepositAddress(from.networkLabel))));
      return false;
    }
    try {
      // Stored before it is paid or shown, because the deposit is later noted and looked up under
      // this order. If storing fails, the order is abandoned unpaid.
      await records.begin({ from, to }, order, refundAddress);
    } catch (error) {
      AppLogger.w(`UnifiedSwap: order ${order.id} could not be written down, so nobody pays it: ${error}`);
      swap.change(backToForm(new WordedFailure(SwapFailureMessages.notStored)));
      return false;
    }
    if (isPaidHere) {
      const { amountTo, isFloating } = quote;
      // These are the amounts of the quote the user saw, not those of the order. That is how pay()
      // can notice an order that asks for another amount or brings less.
      this.#agreed = { orderId: order.id, amount, amountTo, isFloating };
      return deposit.pay(swap, order, this.#agreed);
    }
    swap.change({ status: 'monitoring', order });
    return true;
  }

  /** Much can have happened to the order since its deposit failed. */
  async #payIfOpen(swap: SwapScope, reviewed: ReviewedSwap): Promise<boolean> {
    const { deposit, monitor } = this.#parts;
    swap.change({ status: 'depositing', failure: null });
    // Without an answer nothing more is changed. With a failed one the deposit counts as failed
    // again, and nothing is paid on old knowledge.
    const answer = await monitor.ask(swap);
    const { order } = swap.state;
    if (!answer || !order) {
      return false;
    }
    if (!answer.ok) {
      swap.change({ status: 'depositFailed', failure: answer.failure });
      return false;
    }
    // An order that has moved on must not be paid a second time, so it is shown and followed
    // instead.
    if (answer.value.status !== 'waiting') {
      await monitor.show(swap, answer.value);
      return true;
    }
    // Deadline and payout are taken from the new answer, so that the checks in pay() judge the
    // order as it stands now.
    const { expiresAt, amountTo: told } = answer.value;
    const amountTo = moreExactAmount(told, order.amountTo, swapFormattingAsset(swap.state.to));
    // Otherwise as it was made: no later answer redirects a payment.
    return deposit.pay(swap, order.copyWith({ amountTo, expiresAt }), reviewed);
  }
}

/** What stands there now. */
function agreedTo({ amount, amountTo, id }: ProviderOrder): Agreed {
  // An amount the order doesn't tell becomes 0n, while an untold payout stays as it is.
  return { orderId: id, amount: amount ?? 0n, amountTo, isFloating: false };
}

/** Also when nobody here can tell. */
async function mayBePaid({ network, ticker }: SwapAsset, address: string): Promise<boolean> {
  // Compared with false on purpose: null means that the validator can't judge the address, and
  // that must not stop a swap.
  return (await SwapAddressValidator.validate(ticker, address, network)) !== false;
}
