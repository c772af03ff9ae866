/*
 * Sells coins through the app's ramp screen, from choosing the asset to sending the deposit, with
 * the seller's page played by the practice service. A turn answers a waiting deposit sheet, takes
 * up an older order that still awaits its deposit, or starts a new sale. The ways meet at the
 * deposit sheet, where a yes is entered in the scene's book before it is pressed. After the turn
 * the order list is read, and orders that still ask for a deposit have their yes called off. At
 * the end a newly opened screen must agree with the service and the chain.
 */
import { RampOrderStore } from '#/features/ramp/data/ramp_order_store';
import { RampProxyClient } from '#/features/ramp/data/ramp_proxy_client';
import { RampRepositoryImpl } from '#/features/ramp/data/ramp_repository_impl';
import type { RampOrderRecord } from '#/features/ramp/domain/ramp_order_record';
import { RampReturn } from '#/features/ramp/domain/ramp_return';
import { CheckSellFunds } from '#/features/ramp/domain/sell/check_sell_funds';
import { PrepareSellDeposit } from '#/features/ramp/domain/sell/prepare_sell_deposit';
import { SendSellDeposit } from '#/features/ramp/domain/sell/send_sell_deposit';
import { VerifySellDeposit } from '#/features/ramp/domain/sell/verify_sell_deposit';
import { OpenRampSession } from '#/features/ramp/domain/use_cases/open_ramp_session';
import { RampBloc } from '#/features/ramp/presentation/state/ramp_bloc';
import {
  RampAmountChanged,
  RampAssetSelected,
  RampContinuePressed,
  RampDepositConfirmed,
  RampDepositDismissed,
  RampDepositResumed,
  RampOrdersRefreshed,
  RampRetried,
  RampStarted,
  RampWidgetClosed,
} from '#/features/ramp/presentation/state/ramp_event';
import { rampNoticeText } from '#/features/ramp/presentation/texts/ramp_notice_text';
import { rampOrderStatus } from '#/features/ramp/presentation/texts/ramp_order_texts';
import { RampMessages } from '#/l10n/ramp_messages';
import type { SwapOrder } from '../../../practice/swaps/swap_order';
import type { Random } from '../random';
import type { Errand, OrderScene } from './order_scene';
import type { OpenApp, OrderingPhone } from './ordering_phone';

/** After so many it isn't coming any more. */
const mostIdleTurns = 5;

/** Sells coins of the wallet for money. */
export class SaleErrand implements Errand {
  readonly #scene: OrderScene;
  readonly #screens = new WeakMap<OpenApp, RampBloc>();

  constructor(scene: OrderScene) {
    this.#scene = scene;
  }

  /**
   * Must be the same id that #idOf finds for the app's record, because the yes is entered in the
   * book under that one.
   */
  keyOf({ terms }: SwapOrder): string {
    return terms.id;
  }

  /**
   * While a deposit is being sent the screen stays open and in the map, so that its outcome can
   * still be read in a later turn.
   */
  leave({ app }: OrderingPhone): void {
    const ramp = this.#screens.get(app);
    if (ramp && ramp.state.depositStage !== 'sending') {
      ramp.close();
      this.#screens.delete(app);
    }
  }

  async use(phone: OrderingPhone, random: Random): Promise<void> {
    const ramp = this.#screens.get(phone.app) ?? this.#open(phone);
    const { waitFor } = this.#scene;
    // The orders and the deposit stage mean little before loading has ended. A failed load uses up
    // the whole turn with a retry.
    await waitFor(phone, null, () => ramp.state.load !== 'loading');
    if (ramp.state.load === 'failure') {
      ramp.add(new RampRetried());
      return;
    }
    const waiting = ramp.state.orders.filter(({ awaitsDeposit }) => awaitsDeposit);
    // An empty list gives undefined here, which leads to a new sale, just as when the draw goes
    // against the older orders.
    const order = random(2) === 0 ? waiting[random(waiting.length)] : undefined;
    // An open sheet goes first, even if an older order was drawn above.
    if (ramp.state.depositStage === 'ready') {
      await this.#decide(phone, ramp, random);
    } else if (order) {
      this.#scene.log.push(`${phone.name} presses "Send now" for ${this.#idOf(order)}`);
      ramp.add(new RampDepositResumed({ orderId: order.externalTransactionId }));
      await this.#reachDeposit(phone, ramp, random);
    } else {
      await this.#sell(phone, ramp, random);
    }
    this.#read(phone, ramp);
  }

  /**
   * Opens a new screen, so that what it shows has been loaded and isn't left over from the turns
   * before. The list gets up to twenty refreshes to catch up, and only what is still false after
   * the last one is a fault.
   */
  async check(phone: OrderingPhone): Promise<void> {
    const { depositsOf, faults, swaps, waitFor } = this.#scene;
    this.leave(phone);
    const ramp = this.#open(phone);
    await waitFor(phone, null, () => ramp.state.load === 'ready');
    const falsehoods = async () => {
      const found: string[] = [];
      for (const order of ramp.state.orders) {
        const sale = swaps.orders.find(({ terms }) => terms.id === this.#idOf(order));
        const isPaid = sale !== undefined && (await depositsOf(sale)).length > 0;
        // A sale that succeeded must be "completed" in the app. For any other, the app must say
        // there is a deposit exactly when the chain has one. A record without a sale at the
        // service counts as not paid, so it passes only without a deposit.
        const isRight = sale?.step === 'success' ? order.state === 'completed' : order.hasDeposit === isPaid;
        // Doubt about a deposit is a fault here even if the rest is right.
        if (!isRight || order.depositUncertain) {
          found.push(`${sale?.terms.id} says "${rampOrderStatus(order)}", and is "${sale?.step}"`);
        }
      }
      return found;
    };
    let found = await falsehoods();
    for (let turn = 0; turn < 20 && found.length > 0; turn += 1) {
      ramp.add(new RampOrdersRefreshed()); // It asks for some orders at a time.
      // The condition can't come true, so this simply lets the full wait pass and gives the
      // refresh time to finish.
      await waitFor(phone, null, () => false);
      found = await falsehoods();
    }
    faults.push(...found);
  }

  #open({ app, name }: OrderingPhone): RampBloc {
    const { log, swaps } = this.#scene;
    // The app's own repository sends the coins. It is renamed because the ramp's repository, which
    // talks to the practice service, takes that name below.
    const { clock, http, preferences, repository: sending, submitTransfer } = app;
    const proxy = new RampProxyClient(http, swaps.url);
    const repository = new RampRepositoryImpl({ proxy, observer: { attest: async () => null } });
    const ramp = new RampBloc({
      ...app,
      ...app.newScreen(),
      store: new RampOrderStore({ preferences, clock }),
      fiat: 'usd',
      getConfig: { call: (fiat) => repository.config(fiat) },
      getOrder: { call: ({ flow, orderId }) => repository.order(orderId, flow) },
      openSession: new OpenRampSession(repository, app.getPayoutAddress),
      checkFunds: new CheckSellFunds(app.wallet),
      verifyDeposit: new VerifySellDeposit({ repository, clock }),
      prepareDeposit: new PrepareSellDeposit(app.buildTransfer, sending),
      sendDeposit: new SendSellDeposit(sending, submitTransfer),
    });
    this.#screens.set(app, ramp);
    ramp.add(new RampStarted({ flow: 'sell', assetId: null }));
    log.push(`${name} opens the sales`);
    return ramp;
  }

  /**
   * Tries the smallest amount on offer. The minimum is read after the asset is chosen, since it is
   * taken from the state as it stands then.
   */
  async #sell(phone: OrderingPhone, ramp: RampBloc, random: Random): Promise<void> {
    const { log, strike, swaps, waitFor } = this.#scene;
    const { offeredAssets } = ramp.state;
    ramp.add(new RampAssetSelected({ assetId: offeredAssets[random(offeredAssets.length)]?.id ?? '' }));
    const text = ramp.state.minAmount?.text ?? '';
    ramp.add(new RampAmountChanged({ text }));
    ramp.add(new RampContinuePressed());
    await waitFor(phone, null, () => !ramp.state.opening);
    const { session } = ramp.state;
    const page = session && swaps.ramp.page(session.externalTransactionId);
    // Without a session or its page there is nothing to agree to. The same goes for a screen that
    // no longer belongs to the phone's app.
    if (!session || !page || !this.#isOpen(phone, ramp)) {
      log.push(`${phone.name} can't sell ${text}: ${ramp.state.amountIssue}`);
      return;
    }
    const isAgreed = random(5) > 0;
    // The sale is agreed but marked as not paid, because the deposit is still to come from the
    // wallet.
    const address = isAgreed ? swaps.ramp.agree(page, { isPaid: false }) : null;
    if (random(4) === 0) {
      await strike(random);
    }
    log.push(`${phone.name} comes back from the page for ${text}: ${address}`);
    // Even an agreed sale sometimes comes back without a result, as when somebody closes the page
    // by hand. The service then has an order that the app wasn't told of through the return
    // address.
    const result = address && random(4) > 0 ? RampReturn.fromUri(new URL(address)) : null;
    ramp.add(new RampWidgetClosed({ session, result }));
    await this.#reachDeposit(phone, ramp, random);
  }

  /**
   * Waits for the sheet and answers it. A lost screen or a sale that was refused ends the wait as
   * well, and then nothing is sent.
   */
  async #reachDeposit(phone: OrderingPhone, ramp: RampBloc, random: Random): Promise<void> {
    const { waitFor, world } = this.#scene;
    let turns = 0;
    // The condition has side effects: each time it is asked, the clock moves on by a second and
    // the turn is counted. With the stage at "none" it gives up from the sixth call on, while any
    // other unfinished stage keeps it waiting.
    const isReached = () => {
      world.clock.advance(1_000); // MoonPay is asked for a minute.
      turns += 1;
      const { depositStage } = ramp.state;
      return (
        !this.#isOpen(phone, ramp) ||
        depositStage === 'ready' ||
        (depositStage === 'none' && turns > mostIdleTurns)
      );
    };
    // The wait also ends well for a lost or idle screen, so the stage has to be looked at again.
    if ((await waitFor(phone, random, isReached)) && ramp.state.depositStage === 'ready') {
      await this.#decide(phone, ramp, random);
    }
  }

  /** The sheet asks whether the coins are to be sent. */
  async #decide(phone: OrderingPhone, ramp: RampBloc, random: Random): Promise<void> {
    const { book, log, strike, waitFor } = this.#scene;
    if (random(4) === 0) {
      await strike(random);
    }
    // Read after the strike, which may have closed the sheet or replaced the app. A draft taken
    // earlier could belong to a sheet that is gone.
    const { depositOrderId, depositStage, draft } = ramp.state;
    const order = ramp.state.orders.find((one) => one.externalTransactionId === depositOrderId);
    if (depositStage !== 'ready' || !draft || !order || !this.#isOpen(phone, ramp)) {
      return;
    }
    if (random(4) === 0) {
      ramp.add(new RampDepositDismissed());
      return;
    }
    const id = this.#idOf(order);
    // No amount is fixed for the other side, so the book gets null and a floating rate. What is
    // held to is the number of coins on the sheet.
    book.agree(id, { amount: draft.deposit.atomicAmount, amountTo: null, isFloating: true });
    log.push(`${phone.name} sends ${draft.deposit.atomicAmount} for ${id}`);
    ramp.add(new RampDepositConfirmed());
    // A wait that is cut short is no error: the order list and check find out later what became of
    // the deposit.
    await waitFor(phone, random, () => ramp.state.depositStage !== 'sending');
  }

  /** What the list says of the sales. */
  #read(phone: OrderingPhone, ramp: RampBloc): void {
    // A screen of a replaced app can't be read by anybody, so it must not change the book.
    if (!this.#isOpen(phone, ramp)) {
      return;
    }
    const { name } = phone;
    const { book, log } = this.#scene;
    const { coin, depositFailure, depositStage, notice, orders } = ramp.state;
    const said = depositFailure?.message ?? (notice && rampNoticeText(notice, coin));
    log.push(`${name} reads "${said}" (${depositStage})`);
    for (const order of orders) {
      const status = rampOrderStatus(order);
      log.push(`${name} reads "${status}" of ${this.#idOf(order)}`);
      // The app says here that no deposit has been made, so the earlier yes no longer stands.
      // Sending after this needs a new one from #decide.
      if (status === RampMessages.awaitingDeposit) {
        book.callOff(this.#idOf(order));
      }
    }
  }

  #isOpen({ app }: OrderingPhone, ramp: RampBloc): boolean {
    return this.#screens.get(app) === ramp;
  }

  /**
   * Goes from the app's own transaction id over the seller's page to the order at the service. A
   * page without an agreed order gives an empty string.
   */
  #idOf({ externalTransactionId }: RampOrderRecord): string {
    return this.#scene.swaps.ramp.page(externalTransactionId)?.order?.terms.id ?? '';
  }
}
