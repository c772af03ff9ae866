/*
 * Takes an order from the form to an open session, and takes in what the page gave back. `open`
 * checks the funds of a sale, opens the session and stores the order before the session enters the
 * state. `close` adds the returned details to that order, then hands a sale to `SellDeposits.pay`
 * or announces a purchase. Both look at `session.isActive` after waiting, since the screen can be
 * gone by then.
 */
import type { ScreenSession } from '#/core/session/screen_session';
import { AppLogger } from '#/core/utils/logger';
import { RampOrderNotStoredFailure } from '../../../domain/ramp_failures';
import { RampOrderRecord } from '../../../domain/ramp_order_record';
import type { RampReturn } from '../../../domain/ramp_return';
import type { RampSession } from '../../../domain/ramp_session';
import type { CheckSellFunds } from '../../../domain/sell/check_sell_funds';
import type { OpenRampSession } from '../../../domain/use_cases/open_ramp_session';
import { rampTickerOf } from '../../texts/ramp_order_texts';
import type { RampNotices } from './ramp_notices';
import type { RampOrders } from './ramp_orders';
import type { RampScope } from './ramp_scope';
import type { SellDeposits } from './sell_deposits';

export interface RampOpeningParts {
  readonly session: ScreenSession;
  readonly clock: { now(): number };
  readonly checkFunds: Pick<CheckSellFunds, 'call'>;
  readonly openSession: Pick<OpenRampSession, 'call'>;
  readonly orders: RampOrders;
  readonly deposits: SellDeposits;
  readonly notices: RampNotices;
}

/** The way to MoonPay's page, and back from it. */
export class RampOpening {
  readonly #parts: RampOpeningParts;

  constructor(parts: RampOpeningParts) {
    this.#parts = parts;
  }

  async open(ramp: RampScope): Promise<void> {
    const { amount, amountAtomic, canContinue, code, config, flow, selected, walletAddress } = ramp.state;
    if (!canContinue || !amount || code === null || !config || !selected) {
      return;
    }
    const { checkFunds, notices, openSession, session } = this.#parts;
    // Set before the first wait, so that the tabs are inert while the funds are checked and the
    // session is opened.
    ramp.change({ opening: true });
    if (flow === 'sell') {
      const sale = { asset: selected, amount: amountAtomic ?? 0n, address: walletAddress };
      const blocker = await checkFunds.call(sale);
      if (blocker) {
        ramp.change({ opening: false, notice: notices.fail(blocker) });
        return;
      }
    }
    const order = { flow, currencyCode: code, assetId: selected.id, amount: amount.text, fiat: config.fiat };
    // If the session ended during the funds check, this is false and nothing is opened. The next
    // test also catches an end while the session was being opened.
    const opened = session.isActive && (await openSession.call(order));
    if (!opened || !session.isActive) {
      return;
    }
    if (!opened.ok) {
      ramp.change({ opening: false, notice: notices.fail(opened.failure) });
      return;
    }
    try {
      // The order has to be stored before the session shows: `close` finds it by its id later.
      // When `begin` rejects, the page stays shut and the user is told why.
      await this.#parts.orders.begin(this.#recordOf(opened.value, config.environment));
      ramp.change({ opening: false, session: opened.value });
    } catch (error) {
      AppLogger.w(`Ramp: an order that can't be stored isn't opened: ${error}`);
      ramp.change({ opening: false, notice: notices.fail(new RampOrderNotStoredFailure()) });
    }
  }

  /** `result` is null when the user left the page before it came back. */
  async close(
    ramp: RampScope,
    { externalTransactionId }: RampSession,
    result: RampReturn | null,
  ): Promise<void> {
    const { deposits, notices, orders, session } = this.#parts;
    // Cleared before anything waits, and also when there is no result.
    ramp.change({ session: null });
    // Nothing was told about the order, so MoonPay is asked instead. The amount stays in the form.
    if (!result) {
      await orders.refresh(ramp, externalTransactionId);
      return;
    }
    const record = await orders.change(externalTransactionId, {
      moonPayId: result.transactionId ?? undefined,
      returnedDepositAddress: result.depositWalletAddress ?? undefined,
      returnedDepositTag: result.depositWalletAddressTag ?? undefined,
      returnedAmount: result.baseCurrencyAmount ?? undefined,
      returnedCurrency: result.baseCurrencyCode ?? undefined,
    });
    // `change` gives null when neither the store nor the orders begun here know the id.
    if (!record || !session.isActive) {
      return;
    }
    ramp.change({ amountText: '', orders: orders.shown });
    // A sale isn't finished yet, because its coins still have to be sent. `pay` goes on from here
    // and gives its own notices.
    if (record.flow === 'sell') {
      await deposits.pay(ramp, record, result);
      return;
    }
    ramp.change({ notice: notices.say('buyPlaced', rampTickerOf(ramp.state.coin, record)) });
    await orders.refresh(ramp, externalTransactionId);
  }

  /**
   * Takes its values from the opened session and not from the form, so the record matches what was
   * opened.
   */
  #recordOf(opened: RampSession, environment: RampOrderRecord['environment']): RampOrderRecord {
    const { amount, assetId, currencyCode: code, externalTransactionId, fiat, flow } = opened;
    const { clock, session } = this.#parts;
    // Read once, so that a new order has equal times of creation and update.
    const now = clock.now();
    return new RampOrderRecord({
      externalTransactionId,
      walletId: session.walletId,
      flow,
      code,
      assetId,
      amount,
      fiat,
      environment,
      createdAt: now,
      updatedAt: now,
    });
  }
}
