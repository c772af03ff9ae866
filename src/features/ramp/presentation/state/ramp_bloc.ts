/*
 * Takes the events of the ramp form and passes most of them to helpers that deal with inputs,
 * reads, orders, MoonPay's page and deposits. The constructor builds these helpers around the same
 * notices, orders and reads, and binds a handler to each event class. A handler changes the state
 * through a scope that is lent to it for that one event. `RampStarted` has to come first: it loads
 * the form, and after that the periodic refresh begins. Sync statuses of the wallet come in as
 * events too.
 */
import type { ScreenSession } from '#/core/session/screen_session';
import { SessionBloc } from '#/core/session/session_bloc';
import { SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import { token } from '#/toolkit/locator';
import { startPeriodicTimer } from '#/toolkit/timers';
import { RampInputs } from './flow/ramp_inputs';
import { RampNotices } from './flow/ramp_notices';
import { RampOpening, type RampOpeningParts } from './flow/ramp_opening';
import { RampOrders, type RampOrdersParts } from './flow/ramp_orders';
import { RampReads, type RampReadsParts } from './flow/ramp_reads';
import type { RampScope } from './flow/ramp_scope';
import { SellDeposits, type SellDepositsParts } from './flow/sell_deposits';
import {
  RampAmountChanged,
  RampAssetSelected,
  RampBannerDismissed,
  RampContinuePressed,
  RampDepositConfirmed,
  RampDepositDismissed,
  RampDepositResumed,
  type RampEvent,
  RampFlowChanged,
  RampMaxRequested,
  RampOrdersRefreshed,
  RampRetried,
  RampStarted,
  RampSyncStatusChanged,
  RampWidgetClosed,
} from './ramp_event';
import { RampState } from './ramp_state';

const refreshMs = 15_000;

/**
 * What the constructor makes itself. `RampParts` leaves these out, so a caller isn't asked for
 * them.
 */
type Made = 'deposits' | 'notices' | 'orders' | 'reads';

export interface RampParts
  extends Omit<RampOpeningParts, Made>,
    Omit<SellDepositsParts, Made>,
    RampOrdersParts,
    RampReadsParts {
  readonly session: ScreenSession;
  readonly clock: { now(): number; elapsed(): number };
}

/**
 * Buying coins for the open wallet and selling its own, with all orders that are open. It belongs to one session, as
 * `SendBloc` does: the page makes it inside of an `ActiveSessionScope` and tells it to begin with `RampStarted`.
 */
export class RampBloc extends SessionBloc<RampEvent, RampState> {
  readonly #parts: RampParts;
  readonly #orders: RampOrders;
  readonly #reads: RampReads;
  /**
   * Whether the latest status was a synced one. It starts as false, so the first synced status
   * reads the balances even without news.
   */
  #isSynced = false;

  constructor(parts: RampParts) {
    const { session } = parts;
    const { coin } = session.wallet;
    super(RampState.initial(coin), session);
    this.#parts = parts;

    const notices = new RampNotices();
    const { wallet, walletId } = session;
    // The arrow calls the method on `wallet`, so it keeps its `this` when it is handed on.
    const whatBecameOf = (key: string) => wallet.whatBecameOf(key);
    // `isActive` is a function because the session can end while an answer is awaited; a value
    // taken here would stay true.
    const orders = new RampOrders({ coin, walletId, isActive: () => session.isActive, whatBecameOf }, parts);
    const reads = new RampReads(parts);
    const inputs = new RampInputs(session.wallet);
    // The order follows the needs: deposits take notices, orders and reads, and the opening takes
    // the deposits.
    const deposits = new SellDeposits({ ...parts, notices, orders, reads });
    const opening = new RampOpening({ ...parts, deposits, notices, orders });
    this.#orders = orders;
    this.#reads = reads;

    this.#on(RampStarted, (ramp, event) => this.#start(ramp, event));
    this.#on(RampRetried, (ramp) => reads.load(ramp));
    this.#on(RampFlowChanged, (ramp, { flow }) => inputs.changeFlow(ramp, flow));
    this.#on(RampAssetSelected, (ramp, { assetId }) => inputs.selectAsset(ramp, assetId));
    // Kept just as typed, without a check here, so half a number like `0.` can stand in the field.
    this.#on(RampAmountChanged, (ramp, { text }) => ramp.change({ amountText: text }));
    this.#on(RampMaxRequested, (ramp) => inputs.fillMaximum(ramp));
    this.#on(RampContinuePressed, (ramp) => opening.open(ramp));
    // Renamed to `page`, as `session` in this constructor is the wallet's session.
    this.#on(RampWidgetClosed, (ramp, { result, session: page }) => opening.close(ramp, page, result));
    this.#on(RampDepositResumed, (ramp, { orderId }) => deposits.resume(ramp, orderId));
    this.#on(RampBannerDismissed, (ramp, { orderId }) => orders.dismissBanner(ramp, orderId));
    this.#on(RampDepositConfirmed, (ramp) => deposits.confirm(ramp));
    this.#on(RampDepositDismissed, (ramp) => deposits.dismiss(ramp));
    this.#on(RampOrdersRefreshed, (ramp) => orders.refresh(ramp));
    this.#on(RampSyncStatusChanged, (ramp, { status }) => this.#followSync(ramp, status));
    // A listener has no `emit` to change the state with, so the status is sent through the bloc as
    // an event.
    this.keep(session.wallet.syncStatus.listen((status) => this.add(new RampSyncStatusChanged({ status }))));
  }

  protected release(): void {
    this.#parts.payment.leave();
  }

  /**
   * Each event gets a scope of its own, made from its `emit`. `never[]` lets event classes match
   * whatever their constructors take.
   */
  #on<E extends RampEvent>(
    eventClass: new (...fields: never[]) => E,
    handler: (ramp: RampScope, event: E) => Promise<void> | void,
  ): void {
    this.on(eventClass, (event, emit) => handler(this.lend(emit), event));
  }

  /** Coins that a sync brings can be sold at once. */
  async #followSync(ramp: RampScope, status: SyncStatus): Promise<void> {
    // Taken before the next line overwrites it. From not synced to synced reads the balances; from
    // synced to synced does so only with news.
    const wasSynced = this.#isSynced;
    this.#isSynced = status instanceof SyncedSyncStatus;
    if (status instanceof SyncedSyncStatus && (status.hasNews || !wasSynced)) {
      await this.#reads.readBalances(ramp);
    }
  }

  async #start(ramp: RampScope, { assetId, flow }: RampStarted): Promise<void> {
    const { session } = this.#parts;
    // Set before the load, so that the flow, the picked asset and the orders already known are
    // there while it is under way.
    ramp.change({ flow, selectedAssetId: assetId, orders: this.#orders.shown });
    await this.#reads.load(ramp);
    // The session can end during the load. Then no timer is started and MoonPay is asked for
    // nothing.
    if (session.isActive) {
      // Started before the first refresh is awaited, so a slow answer doesn't put off the
      // interval.
      this.keep(startPeriodicTimer(refreshMs, () => this.add(new RampOrdersRefreshed())));
      await this.#orders.refresh(ramp);
    }
  }
}

/** For the open wallet, whose id it takes. */
export const rampBlocToken = token<RampBloc, string>('RampBloc');
