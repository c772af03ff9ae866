/*
 * Follows a payment that was sent, by asking the bridge for its status until the order ends or the
 * screen moves on. follow alternates between #look, which merges an answer into the records and
 * the state, and #rest, which waits for the next round. The questions come quickly at first and
 * more slowly later. Whether a round still counts is decided by the session and by the order id in
 * the state, and it is checked again after each wait.
 */
import type { ScreenSession } from '#/core/session/screen_session';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { moreExactAmount } from '#/features/swap/domain/amounts/more_exact_amount';
import type { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import { withKnown } from '#/features/swap/presentation/flow/known_order';
import type { SwapRecords } from '#/features/swap/presentation/flow/swap_records';
import type { AppLifecycle } from '#/platform/lifecycle/app_lifecycle';
import { startTimer } from '#/toolkit/timers';
import type { PrivatePayPayout } from '../../domain/private_pay_payout';
import type { PrivatePayRepository } from '../../domain/private_pay_repository';
import type { PrivatePayScope } from './private_pay_scope';

export interface PrivatePayWatchTimes {
  /** Between two questions, and how long it stays so. */
  readonly stepMs: number;
  readonly eagerMs: number;
  /** After that. */
  readonly slowStepMs: number;
}

export interface PrivatePayWatchParts {
  readonly session: Pick<ScreenSession, 'isActive'>;
  readonly repository: Pick<PrivatePayRepository, 'status'>;
  readonly records: SwapRecords;
  readonly clock: { elapsed(): number };
  readonly lifecycle: Pick<AppLifecycle, 'observe'>;
  readonly times: PrivatePayWatchTimes;
}

export interface WatchedPayment {
  readonly order: ProviderOrder;
  readonly payout: PrivatePayPayout;
}

/** Asks what became of a payment, until it has ended or the user has gone on. */
export class PrivatePayWatch {
  readonly #parts: PrivatePayWatchParts;

  constructor(parts: PrivatePayWatchParts) {
    this.#parts = parts;
  }

  async follow(pay: PrivatePayScope, payment: WatchedPayment): Promise<void> {
    const { clock, session, times } = this.#parts;
    const start = clock.elapsed();
    // Compares ids and not objects, because #look replaces the order in the state with a new copy
    // on each answer.
    const isCurrent = () => session.isActive && pay.state.order?.id === payment.order.id;
    while (isCurrent()) {
      await this.#look(pay, payment, isCurrent);
      // A failed question doesn't end the loop: the status stays as it was, and the next round
      // tries again.
      if (!isCurrent() || SwapOrderStatus.isTerminal(pay.state.status)) {
        return;
      }
      // With 60000 for eagerMs, a round that ends after 59 seconds still rests for stepMs, and one
      // that ends at 60 rests for slowStepMs.
      await this.#rest(clock.elapsed() - start < times.eagerMs ? times.stepMs : times.slowStepMs);
    }
  }

  async #look(
    pay: PrivatePayScope,
    { order: watched, payout }: WatchedPayment,
    isCurrent: () => boolean,
  ): Promise<void> {
    const { records, repository } = this.#parts;
    const answer = await repository.status(watched.id, payout, records.depositFor(watched).txId);
    if (!isCurrent()) {
      return;
    }
    // Read again after the wait: the wallet may have sent the deposit or given it up meanwhile.
    const deposit = records.depositFor(watched);
    if (!answer.ok) {
      pay.change({ deposit, statusFailure: answer.failure });
      return;
    }
    const told = merged(answer.value, pay.state.order, payout);
    // What the wallet has given up never arrives.
    const isOver = deposit.kind === 'unsent' && told.status === 'waiting';
    // Otherwise the loop would go on waiting for a deposit that can't come. If the bridge already
    // reports more than 'waiting', its word stands.
    const order = isOver ? told.copyWith({ status: 'expired' }) : told;
    // The history is updated before the screen. This takes time too, so the state is changed only
    // if the payment is still the current one.
    await records.follow(order, null);
    if (isCurrent()) {
      pay.change({ order, deposit, statusFailure: null });
    }
  }

  /** Timers stand still while the device sleeps. Whoever wakes it wants to know at once. */
  #rest(milliseconds: number): Promise<void> {
    const { clock, lifecycle } = this.#parts;
    // Measured on the clock, not by the timer. For a rest of 30 seconds begun at 100, coming back
    // at 120 changes nothing, while coming back at 500 ends the rest at once.
    const end = clock.elapsed() + milliseconds;
    return new Promise((resolve) => {
      // Whichever comes first, timer or return to the app, clears the other, so no observer is
      // left behind after a round.
      const wake = () => {
        cancelTimer();
        cancelObserver();
        resolve();
      };
      const cancelTimer = startTimer(milliseconds, wake);
      const cancelObserver = lifecycle.observe((state) => {
        if (state === 'resumed' && clock.elapsed() >= end) {
          wake();
        }
      });
    });
  }
}

/** Once the bridge names the deposit it has seen it, whatever its status says. */
function merged(
  answer: ProviderOrder,
  known: ProviderOrder | null,
  { asset }: PrivatePayPayout,
): ProviderOrder {
  // The bridge's answer and the known order can give the amount with different precision, and the
  // more exact one is kept.
  const amountTo = moreExactAmount(answer.amountTo, known?.amountTo ?? null, asset);
  const order = withKnown(answer, known).copyWith({ amountTo });
  const isSeen = order.status === 'waiting' && order.depositHash.trim() !== '';
  // Moves only a 'waiting' order with a deposit hash on to 'confirming'; any other status stays as
  // the bridge gave it.
  return isSeen ? order.copyWith({ status: 'confirming' }) : order;
}
