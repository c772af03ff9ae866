/*
 * Swaps coins through the app's swap screen, paying from the phone's wallet or from a wallet
 * outside, and checks the screen and the history against the service. A turn fills in the form, or
 * presses one of the buttons that the screen of the order really shows. What is paid from here is
 * entered in the scene's book under its payout address, and reading a page that says nothing was
 * sent calls that yes off. So reading is part of the bookkeeping, and the order of reading,
 * agreeing and pressing matters. In the end the history and a reopened screen must leave nothing
 * false or in doubt.
 */
import type { CoinName } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SwapDepositAmountChangedFailure } from '#/features/swap/domain/orders/swap_deposit_amount_changed_failure';
import type { SwapHistoryRow } from '#/features/swap/presentation/history/swap_history_row';
import type { UnifiedSwapBloc } from '#/features/swap/presentation/unified_swap_bloc';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapAssetSelected,
  UnifiedSwapCancelled,
  UnifiedSwapConfirmed,
  UnifiedSwapDepositAmountAccepted,
  UnifiedSwapDepositRetried,
  UnifiedSwapDestinationChanged,
  UnifiedSwapEditRequested,
  type UnifiedSwapEvent,
  UnifiedSwapProviderSelected,
  UnifiedSwapRateTypeChanged,
  UnifiedSwapRefundChanged,
  UnifiedSwapReset,
  UnifiedSwapReviewRequested,
  UnifiedSwapStarted,
  UnifiedSwapStatusRefreshed,
} from '#/features/swap/presentation/unified_swap_event';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import type { SwapOrder } from '../../../practice/swaps/swap_order';
import { swapProviders } from '../../../practice/swaps/swap_providers';
import { unheldAddress } from '../../../practice/swaps/unheld_address';
import type { Random } from '../random';
import type { Errand, OrderScene } from './order_scene';
import type { OpenApp, OrderingPhone } from './ordering_phone';
import {
  lookIntoHistory,
  openSwapScreen,
  orderOf,
  type Page,
  readSwapScreen,
  saysSent,
} from './swap_screens';

/** What the wallets have beside their coins. */
const tokens: Partial<Record<CoinName, string>> = {
  ethereum: 'USDT:ETH',
  solana: 'USDC:SOL',
  tron: 'USDT:TRX',
};
/** So long the app doesn't ask about an order again. */
const statusLifeMs = 15_000;
/**
 * Stands for a screen that can't be read: it offers no button and says nothing, so it neither
 * yields a press nor calls off a yes.
 */
const noPage: Page = { text: '', has: () => false };

/** Swaps with the providers of other chains, in both directions. */
export class SwapErrand implements Errand {
  readonly #scene: OrderScene;
  readonly #screens = new WeakMap<OpenApp, UnifiedSwapBloc>();
  /** The person remembers what they have paid from another wallet. */
  readonly #paidOutside = new Set<string>();

  constructor(scene: OrderScene) {
    this.#scene = scene;
  }

  /**
   * Null where the deposit is in the outside asset, since this wallet doesn't pay for such an
   * order. Otherwise the payout address, which is what #fillIn agrees under.
   */
  keyOf({ terms }: SwapOrder): string | null {
    return terms.from.asset.key === this.#scene.outside.asset.key ? null : terms.payoutAddress;
  }

  /**
   * A screen with something under way isn't closed, and the next turn in the same app goes on with
   * it.
   */
  leave({ app }: OrderingPhone): void {
    const swap = this.#screens.get(app);
    if (swap && !swap.state.isUnderWay) {
      swap.close();
      this.#screens.delete(app);
    }
  }

  async use(phone: OrderingPhone, random: Random): Promise<void> {
    if (random(5) === 0) {
      this.#scene.log.push(`${phone.name} reads the history`);
      await lookIntoHistory(phone.app, this.#scene);
    }
    const swap = this.#screens.get(phone.app) ?? (await this.#open(phone));
    if (!swap) {
      return;
    }
    const { order, status } = swap.state;
    if (status === 'form' || status === 'review') {
      await this.#fillIn(phone, swap, random);
    } else if (order) {
      const offers = this.#offersOf(phone, swap, random);
      // If the page shows none of the known buttons, the list is empty and the turn passes without
      // a press.
      await offers[random(offers.length)]?.();
    } else {
      const again = status === 'loadFailure' ? new UnifiedSwapStarted() : new UnifiedSwapReset();
      await this.#press(phone, swap, again, null);
    }
  }

  /**
   * The history is compared row by row first. Then the screen is opened anew, because an order
   * taken up after a restart must not stay in doubt either.
   */
  async check(phone: OrderingPhone): Promise<void> {
    for (const row of await lookIntoHistory(phone.app, this.#scene)) {
      await this.#checkRow(phone, row);
    }
    this.leave(phone);
    const swap = await this.#open(phone);
    if (swap?.state.isDepositInDoubt) {
      this.#scene.faults.push(`${swap.state.order?.id} on the ${phone.name} is in doubt for ever`);
    }
  }

  async #open(phone: OrderingPhone): Promise<UnifiedSwapBloc | null> {
    const { app } = phone;
    const { log, swaps, waitFor } = this.#scene;
    const swap = openSwapScreen(app, swaps.url);
    // Entered before the wait, because #read takes only the screen that the map holds for the
    // phone's app.
    this.#screens.set(app, swap);
    swap.add(new UnifiedSwapStarted());
    const isOpen = await waitFor(phone, null, () => !['initial', 'loading'].includes(swap.state.status));
    log.push(`${phone.name} opens the swap page: "${swap.state.status}" ${swap.state.order?.id ?? ''}`);
    this.#read(phone, swap);
    return isOpen ? swap : null;
  }

  /** What the screen of an order offers, but for the way out. */
  #offersOf(phone: OrderingPhone, swap: UnifiedSwapBloc, random: Random): readonly (() => Promise<void>)[] {
    const { book, goOn, log, outside, world } = this.#scene;
    const { failure, isResumed, order } = swap.state;
    // Read before any offer is carried out. If the page says that nothing was sent, this calls the
    // yes off, and a retry chosen below then gives it again.
    const page = this.#read(phone, swap);
    if (!order) {
      return [];
    }
    const { amount, amountTo, depositAddress, id } = order;
    const key = this.#keyOfId(id);
    const press = (event: UnifiedSwapEvent) => this.#press(phone, swap, event, random);
    // Pairs of a button's key and what pressing it means. They are functions, so the book and the
    // chain stay untouched until one is chosen.
    const offers: readonly (readonly [key: string, does: () => Promise<void>])[] = [
      [
        'swap_deposit_code',
        async () => {
          // The code can still be on the screen after the payment, so the set keeps the person
          // from paying the same order twice.
          if (!this.#paidOutside.has(id)) {
            this.#paidOutside.add(id);
            log.push(`${phone.name} has ${amount} paid to ${depositAddress}`);
            outside.chain.pay(depositAddress, amount ?? 0n);
          }
        },
      ],
      [
        'swap_deposit_retry',
        () => {
          // A resumed order is agreed to with the amounts it shows now. In a screen that wasn't
          // resumed, the yes given earlier is renewed as it was.
          if (isResumed) {
            book.agree(key, { amount: amount ?? 0n, amountTo, isFloating: false });
          } else {
            book.agreeAgain(key);
          }
          return press(new UnifiedSwapDepositRetried());
        },
      ],
      [
        'swap_deposit_accept_amount',
        () => {
          // The same number goes to the book and into the event, so that exactly the changed
          // amount is accepted. With any other failure it is zero.
          const due = failure instanceof SwapDepositAmountChangedFailure ? failure.orderAmount : 0n;
          book.agree(key, { amount: due, amountTo, isFloating: false });
          return press(new UnifiedSwapDepositAmountAccepted({ amount: due }));
        },
      ],
      [
        'swap_deposit_cancel',
        () => {
          // Called off before the press: a deposit that goes out after the cancelling has no yes
          // behind it.
          book.callOff(key);
          return press(new UnifiedSwapCancelled());
        },
      ],
      ['swap_deposit_reset', () => press(new UnifiedSwapReset())],
      [
        'swap_deposit_refresh',
        async () => {
          await goOn(1);
          // Without this step the app could still be within the time in which it doesn't ask
          // again, and the refresh would show the old status.
          world.clock.advance(statusLifeMs);
          await press(new UnifiedSwapStatusRefreshed());
          await this.#ensureNoOldCode(phone, swap);
        },
      ],
    ];
    // Only buttons that the page really shows can be pressed. The key in this line is the button's
    // and hides the order's key from above.
    return offers.filter(([key]) => page.has(key)).map(([, does]) => does);
  }

  /** Somebody could pay by the code of an order that was paid, or is over. */
  async #ensureNoOldCode(phone: OrderingPhone, swap: UnifiedSwapBloc): Promise<void> {
    const { faults, swaps, waitFor } = this.#scene;
    const { order } = swap.state;
    // An order that the service doesn't know counts as waiting, and is then not checked.
    const step = orderOf(this.#scene.swaps, order?.id ?? '')?.step ?? 'waiting';
    // While the service has faults set or tells a lie, the app can't be blamed for showing the
    // code of an order that has moved on.
    const isTold = Object.keys(swaps.faults).length === 0 && swaps.lie === null;
    const hasCode = () => this.#read(phone, swap).has('swap_deposit_code');
    // The code gets one wait to go away. It is looked for once more after that, so a code that
    // vanished at the last moment, or a screen that was replaced, is no fault.
    if (step !== 'waiting' && isTold && !(await waitFor(phone, null, () => !hasCode())) && hasCode()) {
      faults.push(`${order?.id} shows its code, and is "${step}"`);
    }
  }

  async #press(
    phone: OrderingPhone,
    swap: UnifiedSwapBloc,
    event: UnifiedSwapEvent,
    random: Random | null,
  ): Promise<void> {
    const { log, waitFor } = this.#scene;
    log.push(`${phone.name}: ${event.constructor.name} for ${swap.state.order?.id}`);
    swap.add(event);
    // Once nothing is under way, the page is read for the sake of the book, and then the outcome
    // goes to the log.
    await waitFor(phone, random, () => !swap.state.isUnderWay);
    this.#read(phone, swap);
    this.#tell(phone, swap);
  }

  /**
   * Fills in a swap of one of the wallet's assets against the outside asset, in either direction.
   * Also called for a screen left at the review, which is why it begins by asking to edit.
   */
  async #fillIn(phone: OrderingPhone, swap: UnifiedSwapBloc, random: Random): Promise<void> {
    const { log, outside, strike, swaps, waitFor } = this.#scene;
    const { coin } = phone.wallet;
    const token = random(3) === 0 ? CuratedSwapAssets.byKey(tokens[coin.name] ?? '') : null;
    // A coin without a token in the table falls back to its default asset.
    const own = token ?? CuratedSwapAssets.defaultFor(coin);
    const isPaidHere = random(4) > 0;
    const [from, to] = isPaidHere ? [own, outside.asset] : [outside.asset, own];
    // A draw of 8 makes this 20 dollars' worth of the asset that is paid in, turned from atomic
    // units into the text a person would type.
    const amount = atomicToDecimal(swaps.prices.fromDollars(12 + random(30), from), from.decimals);
    // Serves as the destination when the wallet pays and as the refund address when the money
    // comes from outside. In the first case it also becomes the key in the book.
    const address = unheldAddress(outside.asset.network);
    const summary = `${phone.name}: ${amount} ${from.key} to ${to.key}`;
    for (const event of [
      new UnifiedSwapEditRequested(),
      new UnifiedSwapAssetSelected({ asset: from, isFrom: true }),
      new UnifiedSwapAssetSelected({ asset: to, isFrom: false }),
      new UnifiedSwapRateTypeChanged({ rateType: random(2) === 0 ? 'fixed' : 'float' }),
      isPaidHere ? new UnifiedSwapDestinationChanged({ address }) : new UnifiedSwapRefundChanged({ address }),
      new UnifiedSwapAmountChanged({ text: amount }),
      new UnifiedSwapProviderSelected({ providerId: swapProviders[random(4)]?.id ?? '' }),
    ]) {
      swap.add(event);
    }
    // Either a quote that can be confirmed or an error ends the wait, so a pair that can't be
    // swapped doesn't use up the time.
    await waitFor(phone, null, () => swap.state.canConfirm || swap.state.quoteError !== null);
    if (!swap.state.canConfirm) {
      log.push(`${summary} can't be had: ${swap.state.quoteError}`);
      return;
    }
    if (random(4) === 0) {
      await strike(random);
    }
    swap.add(new UnifiedSwapReviewRequested());
    // The request is over once the form is left, or once the form stands there with no quote on
    // its way and nothing to confirm. Without the second half, a quote lost meanwhile would not be
    // noticed.
    const isMade = () => swap.state.status !== 'form' || (!swap.state.quoting && !swap.state.canConfirm);
    const isReviewed = (await waitFor(phone, null, isMade)) && swap.state.status === 'review';
    if (isReviewed && random(3) === 0) {
      await strike(random);
    }
    // Read again after the strike: the quote to agree to is the one that stands on the review at
    // the moment of the yes.
    const { amountAtomic, selectedQuote, status } = swap.state;
    if (isReviewed && status === 'review' && this.#screens.get(phone.app) === swap) {
      const { amountTo = null, isFloating = false } = selectedQuote ?? {};
      // The yes goes into the book before the event, because the deposit may leave while the wait
      // below is still running.
      this.#scene.book.agree(address, { amount: amountAtomic ?? 0n, amountTo, isFloating });
      log.push(`${summary} for ${amountTo}${isFloating ? ' or so' : ''} at ${address}`);
      swap.add(new UnifiedSwapConfirmed());
    } else {
      log.push(`${summary} from outside`);
    }
    await waitFor(phone, random, () => !swap.state.isUnderWay);
    this.#read(phone, swap);
    this.#tell(phone, swap);
  }

  #tell({ name }: OrderingPhone, { state }: UnifiedSwapBloc): void {
    const { deposit, failure, order, quoteError, status } = state;
    const why = quoteError ?? failure?.message ?? '';
    this.#scene.log.push(`${name} reads "${status}" of ${order?.id}, deposit "${deposit.kind}" ${why}`);
  }

  /**
   * Reading has an effect: a page that says nothing was sent calls off the yes for its order. A
   * screen that the phone no longer shows is not read, so it can't do that.
   */
  #read(phone: OrderingPhone, swap: UnifiedSwapBloc): Page {
    const { order } = swap.state;
    if (this.#screens.get(phone.app) !== swap || !order) {
      return noPage;
    }
    const page = readSwapScreen(swap);
    if (page.text.includes(SwapOrderMessages.notSent)) {
      this.#scene.book.callOff(this.#keyOfId(order.id));
    }
    return page;
  }

  #keyOfId(id: string): string {
    return orderOf(this.#scene.swaps, id)?.terms.payoutAddress ?? '';
  }

  /**
   * One row must fit the service's order and the chain. Besides its status, the word "Sent" has to
   * be there exactly when a deposit exists, so a right status with a wrong "Sent" is still a
   * fault.
   */
  async #checkRow(phone: OrderingPhone, row: SwapHistoryRow): Promise<void> {
    const { depositsOf, faults } = this.#scene;
    const { amountTo, orderId, status } = row.entry;
    const order = orderOf(this.#scene.swaps, orderId);
    const isPaid = order !== null && (await depositsOf(order)).length > 0;
    // Equal steps are enough, finished or not, except for a success, where the amount must fit
    // too: a row that says 990 for a payout of 1,000 is wrong.
    const isEnded = status === order?.step && (status !== 'success' || amountTo === order.payout?.amount);
    // The bridge has one word for both.
    const isBack = orderId.includes('|') && status === 'failed' && order?.step === 'refunded';
    // An order without a deposit may lag behind the service, as long as its status is one of the
    // unpaid ones.
    const isRight = isEnded || isBack || (!isPaid && SwapOrderStatus.isUnpaid(status));
    const isSent = saysSent(row);
    if (!isRight || isSent !== isPaid) {
      const said = `"${status}"${isSent ? ' and "Sent"' : ''}`;
      const truth = `"${order?.step}" and ${isPaid ? 'paid' : 'unpaid'}`;
      faults.push(`the history on the ${phone.name} says ${said} of ${orderId}, which is ${truth}`);
    }
  }
}
