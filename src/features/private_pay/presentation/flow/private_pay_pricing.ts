import { AppLogger } from '#/core/utils/logger';
import type { Cancel } from '#/toolkit/cancel';
import { startPeriodicTimer, startTimer } from '#/toolkit/timers';
import type { PrivatePayRepository } from '../../domain/private_pay_repository';
import { PrivatePayQuoteDue } from '../private_pay_event';
import type { PrivatePayState } from '../private_pay_state';
import type { PrivatePayScope } from './private_pay_scope';

export interface PrivatePayPricingTimes {
  /** After the last key. */
  readonly typingMs: number;
  /** Prices move on, and services come back. */
  readonly refreshMs: number;
}

export interface PrivatePayPricingParts {
  readonly repository: Pick<PrivatePayRepository, 'quote'>;
  readonly times: PrivatePayPricingTimes;
  readonly clock: { elapsed(): number };
  readonly onDue: (due: PrivatePayQuoteDue) => void;
}

const none: Cancel = () => {};

/** Asks what the payment costs, whenever it has become another one. Late answers about others are dropped. */
export class PrivatePayPricing {
  readonly #parts: PrivatePayPricingParts;
  #seq = 0;
  /** What was asked for last. */
  #asked: string | null = null;
  #answeredAt = 0;
  #cancelTyping = none;
  #cancelRefresh = none;

  constructor(parts: PrivatePayPricingParts) {
    this.#parts = parts;
  }

  requote(pay: PrivatePayScope, { atOnce = false } = {}): void {
    const asked = questionIn(pay.state);
    if (asked === this.#asked) {
      return;
    }
    this.drop();
    this.#asked = asked;
    pay.change({ quote: null, quoteFailure: null, quoting: asked !== null });
    this.stopRefresh();
    if (asked === null) {
      return;
    }
    this.startRefresh();
    const due = new PrivatePayQuoteDue({ seq: this.#seq, refresh: false });
    if (atOnce) {
      this.#parts.onDue(due);
    } else {
      this.#cancelTyping = startTimer(this.#parts.times.typingMs, () => this.#parts.onDue(due));
    }
  }

  /** Resolves once the price is there, or the reason why there is none. */
  async ask(pay: PrivatePayScope, { refresh, seq }: PrivatePayQuoteDue): Promise<void> {
    const { amount, payout, target } = pay.state;
    const isWanted = () => seq === this.#seq && (!refresh || mayRefresh(pay.state));
    if (!isWanted() || !target || !payout || amount === null) {
      return;
    }
    const result = await this.#parts.repository.quote(amount, payout);
    if (!isWanted()) {
      return;
    }
    if (!result.ok) {
      AppLogger.w(`PrivatePay: no price: ${result.failure.message}`);
      if (!pay.state.quote) {
        pay.change({ quote: null, quoting: false, quoteFailure: result.failure });
      }
      return;
    }
    this.#answeredAt = this.#parts.clock.elapsed();
    const quote = result.value;
    const before = pay.state.quote;
    const isDearer = refresh && pay.state.step === 'review' && before !== null && quote.cost > before.cost;
    pay.change({
      quote,
      quoting: false,
      quoteFailure: null,
      ...(isDearer && { notice: 'priceChanged' }),
    });
  }

  startRefresh(): void {
    this.stopRefresh();
    this.#cancelRefresh = startPeriodicTimer(this.#parts.times.refreshMs, () => this.refresh());
  }

  /** Timers stand still while the device sleeps. */
  get isOld(): boolean {
    const { clock, times } = this.#parts;
    return clock.elapsed() - this.#answeredAt >= times.refreshMs;
  }

  refresh(): void {
    this.#parts.onDue(new PrivatePayQuoteDue({ seq: this.#seq, refresh: true }));
  }

  stopRefresh(): void {
    this.#cancelRefresh();
    this.#cancelRefresh = none;
  }

  /** No price that is on its way counts any more. */
  drop(): void {
    this.#cancelTyping();
    this.#seq += 1;
  }

  /** The next one is asked for in any case. */
  forget(): void {
    this.#asked = null;
  }

  end(): void {
    this.stopRefresh();
    this.drop();
  }
}

/** An order has its own price. */
function mayRefresh({ order, paying, step }: PrivatePayState): boolean {
  return step !== 'status' && !paying && !order;
}

function questionIn({ amount, payout, target }: PrivatePayState): string | null {
  return target && payout && amount !== null ? `${payout.key}:${amount}` : null;
}
