/*
 * Takes the events of the screen, checks them against the step that the state is in, and leaves
 * the work to three helpers for price, deposit and watch. Inputs change the form and lead to a new
 * price, a review freezes them, and a confirmation runs the deposit and then follows its order.
 * The helpers write their progress into the same state through the scope that `lend` makes of a
 * handler's `emit`. The deposit shares the pricing with the form, and it shares the records with
 * the watch.
 */
import type { Payment } from '#/core/payments/payment';
import { SessionBloc } from '#/core/session/session_bloc';
import type { SwapHistoryStore } from '#/core/swaps/swap_history_store';
import { SwapRecords } from '#/features/swap/presentation/flow/swap_records';
import type { Connectivity } from '#/platform/connectivity/connectivity';
import { token } from '#/toolkit/locator';
import type { PrivatePayRepository } from '../domain/private_pay_repository';
import { PrivatePayDeposit, type PrivatePayDepositParts } from './flow/private_pay_deposit';
import { loadFunds } from './flow/private_pay_funds';
import { changesByPayout, changesByRecipient, changesByRequest } from './flow/private_pay_inputs';
import { PrivatePayPricing, type PrivatePayPricingTimes } from './flow/private_pay_pricing';
import type { PrivatePayScope } from './flow/private_pay_scope';
import {
  PrivatePayWatch,
  type PrivatePayWatchParts,
  type PrivatePayWatchTimes,
} from './flow/private_pay_watch';
import {
  PrivatePayAmountChanged,
  PrivatePayConfirmed,
  PrivatePayEditRequested,
  type PrivatePayEvent,
  PrivatePayPayoutSelected,
  PrivatePayQuoteDue,
  PrivatePayQuoteRetried,
  PrivatePayRecipientChanged,
  PrivatePayRequestReceived,
  PrivatePayReset,
  PrivatePayReviewRequested,
  PrivatePayStarted,
} from './private_pay_event';
import { PrivatePayState } from './private_pay_state';

type PrivatePayTimes = PrivatePayPricingTimes & PrivatePayWatchTimes;

/**
 * A price is asked 450 ms after the last input and again every 30 seconds. The watch asks every 15
 * seconds for the first ten minutes, and once a minute after that.
 */
const usualTimes: PrivatePayTimes = {
  typingMs: 450,
  refreshMs: 30_000,
  stepMs: 15_000,
  eagerMs: 600_000,
  slowStepMs: 60_000,
};

/**
 * `pricing` and `records` are left out because the constructor makes them itself.
 */
export interface PrivatePayParts
  extends Omit<PrivatePayDepositParts, 'pricing' | 'records' | 'repository' | 'clock'>,
    Pick<PrivatePayWatchParts, 'lifecycle'> {
  readonly payment: Payment;
  readonly repository: PrivatePayRepository;
  /** Of the profile in which the screen was opened, whichever is loaded by now. */
  readonly history: SwapHistoryStore;
  readonly clock: { now(): number; elapsed(): number };
  readonly connectivity: Pick<Connectivity, 'onChange'>;
  readonly times?: PrivatePayTimes;
}

/**
 * Pays somebody on another chain with the open wallet's tdUSD: payee, price, payment, and what becomes of it. It belongs to
 * one session, as `SendBloc` does.
 *
 * While `state.paying` nothing may lead away from the screen.
 */
export class PrivatePayBloc extends SessionBloc<PrivatePayEvent, PrivatePayState> {
  readonly #parts: PrivatePayParts;
  readonly #pricing: PrivatePayPricing;
  readonly #deposit: PrivatePayDeposit;
  readonly #watch: PrivatePayWatch;

  constructor(parts: PrivatePayParts) {
    const { payment, times = usualTimes } = parts;
    const { session } = payment;
    super(PrivatePayState.initial, session);
    this.#parts = parts;
    // One instance for deposit and watch, so that both write to the same history under the same
    // kind.
    const records = new SwapRecords({ ...parts, session, kind: 'privatePay' });
    // A price that is due comes back as an event of this bloc, so the question runs in a handler
    // with an `emit` of its own. The deposit below needs this instance, so it is made first.
    this.#pricing = new PrivatePayPricing({ ...parts, times, onDue: (due) => this.add(due) });
    this.#deposit = new PrivatePayDeposit({ ...parts, records, pricing: this.#pricing });
    this.#watch = new PrivatePayWatch({ ...parts, session, records, times });

    this.on(PrivatePayStarted, (_, emit) => loadFunds(this.lend(emit), parts.getBalances));
    this.#onInput(PrivatePayRecipientChanged, ({ input }) => changesByRecipient(this.state, input));
    this.#onInput(PrivatePayRequestReceived, ({ raw, request }) =>
      changesByRequest(this.state, request, raw),
    );
    this.#onInput(PrivatePayPayoutSelected, ({ key }) => changesByPayout(this.state, key));
    this.#onInput(PrivatePayAmountChanged, ({ input }) => ({ amountInput: input }));
    // The old result has to be forgotten, as the same amount would not be asked for again. The
    // empty object changes nothing in the state, but unlike null it still leads to a new price.
    this.#onInput(PrivatePayQuoteRetried, () => {
      this.#pricing.forget();
      return {};
    });
    this.on(PrivatePayQuoteDue, (due, emit) => this.#askPrice(this.lend(emit), due));
    this.on(PrivatePayReviewRequested, (_, emit) => this.#review(this.lend(emit)));
    this.on(PrivatePayEditRequested, (_, emit) => this.#edit(this.lend(emit)));
    this.on(PrivatePayConfirmed, (event, emit) => this.#confirm(this.lend(emit), event));
    this.on(PrivatePayReset, (_, emit) => this.#reset(this.lend(emit)));
    this.keep(
      parts.connectivity.onChange((kinds) => {
        // Losing the connection is reported here, too, and is no reason to ask.
        if (!kinds.includes('none')) {
          this.#pricing.refresh();
        }
      }),
    );
  }

  protected release(): void {
    this.#pricing.end();
    this.#parts.payment.leave();
  }

  /** What was reviewed stays as it stood there. */
  #onInput<E extends PrivatePayEvent>(
    eventClass: new (...fields: never[]) => E,
    changesOf: (event: E) => Partial<PrivatePayState> | null,
  ): void {
    // `changesOf` returns null to refuse an input. Then neither the state nor the price is
    // touched.
    this.on(eventClass, (event, emit) => {
      const changes = this.state.step === 'form' ? changesOf(event) : null;
      if (changes) {
        const pay = this.lend(emit);
        // Comes before `requote`, which gets nothing but the scope and has to find the new input
        // there.
        pay.change(changes);
        this.#pricing.requote(pay);
      }
    });
  }

  async #askPrice(pay: PrivatePayScope, due: PrivatePayQuoteDue): Promise<void> {
    // Awaited first, because whether the funds suffice depends on the cost that comes with the
    // price.
    await this.#pricing.ask(pay, due);
    // Coins may have been unlocked since.
    if (['balance', 'tdusd', 'zano'].includes(pay.state.blocker)) {
      await loadFunds(pay, this.#parts.getBalances);
    }
  }

  #review(pay: PrivatePayScope): void {
    if (pay.state.step === 'form' && pay.state.canReview) {
      pay.change({ step: 'review', notice: 'none', payFailure: null });
      // Timers stand still while the device sleeps, so the age is checked here and not left to the
      // refresh.
      if (this.#pricing.isOld) {
        this.#pricing.refresh();
      }
      this.#pricing.startRefresh();
    }
  }

  #edit(pay: PrivatePayScope): void {
    const { order, paying, step } = pay.state;
    if (step !== 'review' || paying) {
      return;
    }
    // Dropping the order means that the next confirmation opens a new one, which fits the form as
    // it will be then.
    pay.change({ step: 'form', notice: 'none', payFailure: null, order: null });
    // Once an order was opened, the price shown may be that of the order, for example 250_102
    // where the quote said 250_100. It doesn't hold for a new order, so a fresh one is asked for
    // without the typing pause.
    if (order) {
      this.#pricing.forget();
      this.#pricing.requote(pay, { atOnce: true });
    }
  }

  async #confirm(pay: PrivatePayScope, { cost, note: typed }: PrivatePayConfirmed): Promise<void> {
    const { amount, canConfirm, currentQuote: quote, payout, target } = pay.state;
    if (!canConfirm || !target || !payout || amount === null || !quote) {
      return;
    }
    // The event brings the cost that was on the screen. If a refresh came between reading and
    // tapping, the two differ and nothing is paid.
    if (quote.cost !== cost) {
      return; // A price that nobody has read.
    }
    const note = typed.trim();
    const order = await this.#deposit.pay(pay, { address: target.address, amount, payout, quote, note });
    // There is an order also when the wallet gave no clear answer, since such a payment has to be
    // followed, too. A refused payment ends here, and its reason stands in the state.
    if (order) {
      await this.#watch.follow(pay, { order, payout });
    }
  }

  async #reset(pay: PrivatePayScope): Promise<void> {
    const { paying, tdusdBalance, tdusdLocked, zanoBalance, zanoLocked } = pay.state;
    if (paying) {
      return;
    }
    // Pricing is ended and emptied before the state goes back, so that no price of the last
    // payment turns up in the new form.
    this.#pricing.end();
    this.#pricing.forget();
    // The balances are carried over, so that the form doesn't stand without funds until they are
    // read again below.
    pay.change({ ...PrivatePayState.initial, tdusdBalance, tdusdLocked, zanoBalance, zanoLocked });
    await loadFunds(pay, this.#parts.getBalances);
  }
}

/** For the wallet with this id, which is the open one. */
export const privatePayBlocToken = token<PrivatePayBloc, string>('PrivatePayBloc');
