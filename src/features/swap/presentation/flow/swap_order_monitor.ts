/*
 * Polls a provider about one swap order and puts each answer first into the device's records, then
 * into the screen's state. `follow` repeats `look` every `stepMs` until the state leaves
 * 'monitoring', a newer watch begins or the limit has passed. `look` joins `ask`, which makes the
 * request, with `show`, which writes the answer down. The user can move on during any wait, so the
 * state is read again afterwards, and an answer for another order or a closed session changes
 * nothing on the screen.
 */
import { ok, type Result } from '#/core/error/result';
import type { ScreenSession } from '#/core/session/screen_session';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { SwapOrderIdentity } from '#/core/swaps/swap_history_entry';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { delay } from '#/toolkit/timers';
import type { ProviderOrder } from '../../domain/orders/provider_order';
import { statusAfter } from '../../domain/orders/status_after';
import type { GetProviderSwapStatus } from '../../domain/use_cases/get_provider_swap_status';
import type { UnifiedSwapState } from '../unified_swap_state';
import { withKnown } from './known_order';
import type { SwapRecords } from './swap_records';
import type { SwapScope } from './swap_scope';
import { WatchEndedFailure } from './watch_ended_failure';

export interface SwapMonitorTimes {
  readonly stepMs: number;
  readonly limitMs: number;
}

export interface SwapOrderMonitorParts {
  readonly session: Pick<ScreenSession, 'isActive'>;
  readonly getStatus: Pick<GetProviderSwapStatus, 'call'>;
  readonly records: SwapRecords;
  readonly clock: { elapsed(): number };
  readonly times: SwapMonitorTimes;
}

/** Asks what became of the order, until it has ended or the user has gone on. */
export class SwapOrderMonitor {
  readonly #parts: SwapOrderMonitorParts;
  /**
   * Number of the newest watch. A loop that holds a lower one stops at its next check, so a second
   * `follow` takes over from the first.
   */
  #lastWatch = 0;

  constructor(parts: SwapOrderMonitorParts) {
    this.#parts = parts;
  }

  async follow(swap: SwapScope, order: SwapOrderIdentity): Promise<void> {
    const { clock, times } = this.#parts;
    // Fixed once for the whole watch, not for each round: begun at 5,000 with a limit of 60,000,
    // it gives up after the first look that returns later than 65,000.
    const end = clock.elapsed() + times.limitMs;
    this.#lastWatch += 1;
    const watch = this.#lastWatch;
    const isOpen = () =>
      watch === this.#lastWatch && this.#isCurrent(swap, order) && swap.state.status === 'monitoring';
    while (isOpen()) {
      await this.look(swap);
      // The look may just have set 'completed' or 'depositFailed', and such a state must not get
      // the failure below.
      if (!isOpen()) {
        return;
      }
      if (clock.elapsed() > end) {
        swap.change({ failure: new WatchEndedFailure() });
        return;
      }
      await delay(times.stepMs);
    }
  }

  /** "Refresh": once nobody looks any more, it begins to be followed anew. */
  async refresh(swap: SwapScope): Promise<void> {
    const { failure, order } = swap.state;
    // Only this failure tells that the loop gave up. Otherwise a loop may still be running, and a
    // single look is enough.
    if (order && failure instanceof WatchEndedFailure) {
      await this.follow(swap, order);
    } else {
      await this.look(swap);
    }
  }

  /** Null: nobody wants to know any more. */
  async ask(swap: SwapScope): Promise<Result<ProviderOrder> | null> {
    const { from, order, to } = swap.state;
    if (!order) {
      return null;
    }
    const { id, provider } = order;
    // An empty id means that no payment is known, and it is passed on as null.
    const depositHash = this.#parts.records.depositFor(order).txId || null;
    const result = await this.#parts.getStatus.call({ provider, id, from, to, depositHash });
    if (!this.#isCurrent(swap, order)) {
      return null;
    }
    return result.ok ? ok(withKnown(result.value, swap.state.order)) : result;
  }

  async look(swap: SwapScope): Promise<void> {
    const answer = await this.ask(swap);
    // Who has tapped "Try again" meanwhile must not read that nothing was sent.
    if (answer?.ok && !swap.state.isUnderWay) {
      await this.show(swap, answer.value);
    }
  }

  async show(swap: SwapScope, answer: ProviderOrder): Promise<void> {
    const { records } = this.#parts;
    const { direction, order: known, status } = swap.state;
    const deposit = records.depositFor(answer);
    const order = answer.copyWith({ status: statusAfter(known?.status ?? 'waiting', answer, deposit) });
    const settled = settledAsset(swap.state, order);
    // Written down before the check below, so that the order's progress is kept even if the user
    // has left the screen meanwhile.
    await records.follow(order, settled?.key ?? null);
    // The status is compared with the one from before the write: if it has changed since, this
    // older answer would set it back.
    if (!this.#isCurrent(swap, order) || swap.state.status !== status) {
      return;
    }
    const hasEnded = SwapOrderStatus.isTerminal(order.status);
    // Such an order waits for a payment that never left the wallet. It becomes 'depositFailed',
    // which also ends the loop in `follow`.
    const isUnpaid = direction === 'offboard' && deposit.kind === 'unsent' && order.status === 'waiting';
    swap.change({
      status: hasEnded ? 'completed' : isUnpaid ? 'depositFailed' : 'monitoring',
      order,
      to: settled ?? swap.state.to,
      failure: null,
      deposit,
      isOrderStale: false,
    });
  }

  #isCurrent(swap: SwapScope, { id, provider }: SwapOrderIdentity): boolean {
    const { order } = swap.state;
    return this.#parts.session.isActive && order?.id === id && order.provider === provider;
  }
}

/** The bridge has paid out another asset than the one that was asked for. */
function settledAsset({ to }: UnifiedSwapState, { settledAssetKey }: ProviderOrder): SwapAsset | null {
  return settledAssetKey && settledAssetKey !== to.key ? CuratedSwapAssets.byKey(settledAssetKey) : null;
}
