/*
 * Pays bills through the app's private payment screen and holds what the app says against what the
 * payees received. A turn takes the open screen on from where it stands: fill in the form, confirm
 * or go back, or read the status. Each yes is entered in the scene's book before it is pressed,
 * and an order that turns up at the swap service is later led back to that yes by its key. Bills
 * and attempts live as long as the errand, while a screen belongs to one open app. The errand
 * comes from its static start, which first supplies the coins.
 */
import { createElement } from 'react';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { ok } from '#/core/error/result';
import { ArrivedPaymentFailure } from '#/core/error/transaction_errors';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { mayHaveLeft } from '#/core/payments/may_have_left';
import { PrivatePayRepositoryImpl } from '#/features/private_pay/data/private_pay_repository_impl';
import { PrivatePayBloc } from '#/features/private_pay/presentation/private_pay_bloc';
import {
  PrivatePayAmountChanged,
  PrivatePayConfirmed,
  PrivatePayEditRequested,
  PrivatePayPayoutSelected,
  PrivatePayRecipientChanged,
  PrivatePayReset,
  PrivatePayReviewRequested,
  PrivatePayStarted,
} from '#/features/private_pay/presentation/private_pay_event';
import { PrivatePayStatusView } from '#/features/private_pay/presentation/status/private_pay_status_view';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { FakeConnectivity } from '#/platform/connectivity/fake_connectivity';
import { FakeAppLifecycle } from '#/platform/lifecycle/fake_app_lifecycle';
import type { SwapOrder } from '../../../practice/swaps/swap_order';
import { unheldAddress } from '../../../practice/swaps/unheld_address';
import type { Random } from '../random';
import type { Errand, OrderScene } from './order_scene';
import type { OpenApp, OrderingPhone } from './ordering_phone';
import { bridgeOf, lookIntoHistory, orderOf, type Page, pageFrom, saysSent } from './swap_screens';

const { tdUsd } = VerifiedAssets;
const times = { typingMs: 5, refreshMs: 30_000, stepMs: 50, eagerMs: 600_000, slowStepMs: 50 };
/**
 * In atomic units of the outside asset: with six decimals this reads 0.05.
 */
const leastAmount = 50_000n;

/** Somebody is to get this once. */
interface Bill {
  /**
   * It doubles as the bill's identity: screens and orders are matched to a bill by this address,
   * so no two bills may share one.
   */
  readonly payee: string;
  readonly amount: bigint;
  /** The phone on which its payer has tried it last, and looks what became of that. */
  phone: string;
  /** As far as its payer knows. "inDoubt" was cut short, or nobody has answered. */
  state: 'unpaid' | 'inDoubt' | 'paid';
}

/** One yes. */
interface Attempt {
  readonly key: string;
  readonly bill: Bill;
  /** Of the last try, which has sent nothing. Null: the next orders that are made are for this. */
  readonly order: SwapOrder | null;
  /**
   * Length of the service's order list at the moment of the yes. Orders made for this attempt
   * stand at this index or later.
   */
  readonly ordersBefore: number;
}

/** A Zano wallet pays bills on the other chain with tdUSD. */
export class PrivatePaymentErrand implements Errand {
  readonly #scene: OrderScene;
  /**
   * Keyed by the open app and not by the phone: once a phone has another app object, the old
   * screen isn't found any more and a new one is opened.
   */
  readonly #screens = new WeakMap<OpenApp, PrivatePayBloc>();
  readonly #bills: Bill[] = [];
  /**
   * Added to only at the end. The numbered keys and the search from the back in keyOf rely on
   * that.
   */
  readonly #attempts: Attempt[] = [];

  private constructor(scene: OrderScene) {
    this.#scene = scene;
  }

  /**
   * Twelve mints of 2_000_000n give the wallet 24,000,000 atomic units in separate pieces. Where
   * the world has no chain that can mint, the optional calls skip this without an error.
   */
  static async start(scene: OrderScene, { wallet }: OrderingPhone): Promise<PrivatePaymentErrand> {
    const address = await wallet.getAddress();
    for (let coin = 0; coin < 12; coin += 1) {
      await scene.world.chain?.mint?.(tdUsd.id, address, 2_000_000n);
    }
    await scene.goOn(scene.world.finalAfter);
    return new PrivatePaymentErrand(scene);
  }

  /**
   * An attempt that took up this very order wins, the latest first. Otherwise it is the latest
   * attempt without an order whose count isn't past the order's place. With such attempts at
   * counts 0 and 2, the order at index 1 belongs to the first and the one at index 2 to the
   * second. An order that fits no attempt gets an empty key.
   */
  keyOf(order: SwapOrder): string {
    const place = this.#scene.swaps.orders.indexOf(order);
    const own = this.#attempts.findLast((attempt) => attempt.order === order);
    const made = this.#attempts.findLast((one) => one.order === null && one.ordersBefore <= place);
    return (own ?? made)?.key ?? '';
  }

  /**
   * A screen that is still paying stays open and stays in the map, so the next turn in the same
   * app finds it again.
   */
  leave({ app }: OrderingPhone): void {
    const pay = this.#screens.get(app);
    if (pay && !pay.state.paying) {
      pay.close();
      this.#screens.delete(app);
    }
  }

  /**
   * One call does the work of one step. A screen left at the review or the status is taken up
   * there the next time.
   */
  async use(phone: OrderingPhone, random: Random): Promise<void> {
    const pay = this.#screens.get(phone.app) ?? this.#open(phone);
    switch (pay.state.step) {
      case 'form':
        await this.#fillIn(phone, pay, random);
        return;
      case 'review':
        await this.#decide(phone, pay, random);
        return;
      case 'status':
        await this.#scene.goOn(1);
        await this.#readStatus(phone, pay);
        if (random(2) === 0) {
          pay.add(new PrivatePayReset());
        }
    }
  }

  /**
   * The history is looked up first, so that a bill which was cut short has its chance to settle.
   * After that "inDoubt" is a fault whatever the chain says, and so is a second payment to the
   * same payee.
   */
  async check(phone: OrderingPhone): Promise<void> {
    const { faults, outside } = this.#scene;
    await this.#lookUp(phone);
    for (const { payee, state } of this.#billsOf(phone)) {
      const { length } = outside.chain.received(payee);
      if (length > 1 || state !== (length > 0 ? 'paid' : 'unpaid')) {
        faults.push(`${payee} was paid ${length} times, and the ${phone.name} phone says "${state}"`);
      }
    }
  }

  #open({ app, name }: OrderingPhone): PrivatePayBloc {
    const { log, swaps } = this.#scene;
    // The named fields come after the spread, so the new screen's payment and the private
    // repository win over fields of the same name in the app.
    const pay = new PrivatePayBloc({
      ...app,
      payment: app.newScreen().payment,
      repository: new PrivatePayRepositoryImpl(bridgeOf(app, swaps.url)),
      saveNote: { call: async () => ok() },
      connectivity: new FakeConnectivity(),
      lifecycle: new FakeAppLifecycle(),
      times,
    });
    this.#screens.set(app, pay);
    pay.add(new PrivatePayStarted());
    log.push(`${name} opens the private payments`);
    return pay;
  }

  /**
   * Looks into the history before choosing, because a bill still marked unpaid by mistake would be
   * paid twice.
   */
  async #fillIn(phone: OrderingPhone, pay: PrivatePayBloc, random: Random): Promise<void> {
    const { log, outside, strike, waitFor } = this.#scene;
    await this.#lookUp(phone);
    // Bills in doubt are left out: their money may be under way.
    const unpaid = this.#bills.filter(({ state }) => state === 'unpaid');
    // With no unpaid bill the index finds nothing, and a new bill is made.
    const bill = (random(4) > 0 && unpaid[random(unpaid.length)]) || this.#newBill();
    const amount = atomicToDecimal(bill.amount, outside.asset.decimals);
    log.push(`${phone.name} has a bill: ${amount} for ${bill.payee}`);
    for (const event of [
      new PrivatePayStarted(),
      new PrivatePayRecipientChanged({ input: bill.payee }),
      new PrivatePayPayoutSelected({ key: outside.asset.key }),
      new PrivatePayAmountChanged({ input: amount }),
    ]) {
      pay.add(event);
    }
    // A failed quote ends the wait too, as the form can't become ready for the review by itself
    // then.
    await waitFor(phone, null, () => pay.state.canReview || pay.state.blocker === 'quoteFailed');
    pay.add(new PrivatePayReviewRequested());
    // The step is read straight after the event, without a wait, so this counts on the bloc
    // handling the request synchronously.
    if (pay.state.step !== 'review') {
      log.push(`${phone.name} can't: ${pay.state.blocker}`);
      return;
    }
    if (random(3) === 0) {
      await strike(random);
    }
    await this.#confirm(phone, pay, bill, random);
  }

  #newBill(): Bill {
    const { network } = this.#scene.outside.asset;
    // The first bill is over 50,000, the second over 50,001, so no two bills ask for the same
    // amount.
    const amount = leastAmount + BigInt(this.#bills.length);
    const bill: Bill = { payee: unheldAddress(network), amount, phone: '', state: 'unpaid' };
    this.#bills.push(bill);
    return bill;
  }

  /** At the review, after nothing was sent. */
  async #decide(phone: OrderingPhone, pay: PrivatePayBloc, random: Random): Promise<void> {
    const bill = this.#bills.find(({ payee }) => payee === pay.state.target?.address);
    if (bill?.state === 'unpaid' && pay.state.canConfirm && random(3) > 0) {
      await this.#confirm(phone, pay, bill, random);
    } else {
      pay.add(new PrivatePayEditRequested());
    }
  }

  /**
   * Everything that keyOf and the book need is written down before the event goes out, since the
   * order or the payment can come about while this waits.
   */
  async #confirm(phone: OrderingPhone, pay: PrivatePayBloc, bill: Bill, random: Random): Promise<void> {
    const { book, log, swaps, waitFor } = this.#scene;
    const cost = pay.state.currentQuote?.cost ?? null;
    // A strike may have come between the review and this call, so the screen must still be the one
    // of the phone's present app.
    if (this.#screens.get(phone.app) !== pay || cost === null || !pay.state.canConfirm) {
      return;
    }
    const key = `attempt ${this.#attempts.length}`;
    // An order still on the screen is used again by this try. Without one the attempt holds null
    // and claims the orders made from now on.
    const order = orderOf(swaps, pay.state.order?.id ?? '');
    this.#attempts.push({ key, bill, order, ordersBefore: swaps.orders.length });
    book.agree(key, { amount: cost, amountTo: bill.amount, isFloating: false });
    // In doubt from the moment of the yes: if the wait below is cut short, this is what remains
    // until the history is looked up.
    Object.assign(bill, { phone: phone.name, state: 'inDoubt' });
    log.push(`${phone.name} confirms ${cost} for ${bill.payee}`);
    pay.add(new PrivatePayConfirmed({ note: '', cost }));
    if (!(await waitFor(phone, random, () => !pay.state.paying))) {
      return;
    }
    const { notice, payFailure, step } = pay.state;
    if (step === 'status') {
      await this.#readStatus(phone, pay);
      return;
    }
    const reason = payFailure?.localizedMessage() ?? notice;
    log.push(`${phone.name} reads "${reason}"`);
    // A payment found to have arrived settles the bill. One that can't have left makes it unpaid
    // again. With any other failure the bill stays in doubt, and isn't offered for payment until
    // the history has settled it.
    if (payFailure instanceof ArrivedPaymentFailure) {
      bill.state = 'paid';
    } else if (!payFailure || !mayHaveLeft(payFailure)) {
      bill.state = 'unpaid';
    }
    book.callOff(key);
  }

  /**
   * Goes by the words that the real view renders, not by the status field, so a wrong text shows
   * up as a wrong bill in check.
   */
  async #readStatus(phone: OrderingPhone, pay: PrivatePayBloc): Promise<void> {
    const bill = this.#bills.find(({ payee }) => payee === pay.state.target?.address);
    const { deposit, status, step } = pay.state;
    if (!bill || step !== 'status' || this.#screens.get(phone.app) !== pay) {
      return;
    }
    const page: Page = pageFrom(
      createElement(PrivatePayStatusView, { state: pay.state, add: () => {}, onLeave: () => {} }),
    );
    const says = (text: string) => page.text.includes(text);
    this.#scene.log.push(`${phone.name} reads "${status}" of ${bill.payee}, deposit "${deposit.kind}"`);
    if (says(PrivatePayMessages.neverLeft)) {
      this.#scene.book.callOff(this.#attempts.findLast((one) => one.bill === bill)?.key ?? '');
      bill.state = 'unpaid';
    } else if (says(PrivatePayMessages.refunded)) {
      // Unlike above, the yes isn't called off here: the money did leave once and came back.
      bill.state = 'unpaid';
    } else if (!says(PrivatePayMessages.checking)) {
      // Whatever page says neither of the two texts above, nor that it is still checking, counts
      // as a promise that the bill is paid.
      bill.state = 'paid';
    }
  }

  /** Who was cut short, or wants to know how it has ended, looks into the history. */
  async #lookUp(phone: OrderingPhone): Promise<void> {
    const rows = await lookIntoHistory(phone.app, this.#scene);
    for (const bill of this.#billsOf(phone)) {
      // A bill can have several orders, one for each try that made its own. They are tied to it by
      // the payout address.
      const standings = rows
        .filter(({ entry }) => orderOf(this.#scene.swaps, entry.orderId)?.terms.payoutAddress === bill.payee)
        .map((row) => {
          const isOver = ['refunded', 'failed', 'expired', 'cancelled'].includes(row.entry.status);
          return isOver ? 'unpaid' : saysSent(row) ? 'paid' : 'inDoubt';
        });
      // The most serious standing wins: a refunded try beside one that was sent gives "paid". A
      // bill without any row becomes "unpaid", even if it was in doubt before.
      const isAny = (standing: Bill['state']) => standings.some((one) => one === standing);
      bill.state = isAny('paid') ? 'paid' : isAny('inDoubt') ? 'inDoubt' : 'unpaid';
    }
  }

  /**
   * Goes by the phone's name, so bills outlast a change of the app. A bill that nobody has tried
   * yet has an empty phone and belongs to none.
   */
  #billsOf({ name }: OrderingPhone): readonly Bill[] {
    return this.#bills.filter(({ phone }) => phone === name);
  }
}
