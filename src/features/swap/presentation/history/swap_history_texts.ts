import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';
import { swapAmountText } from '../parts/swap_amount_text';
import type { SwapHistoryRow } from './swap_history_row';

/** Null: the amount isn't known, or nobody knows what it counts. */
export function swapHistoryLegAmount(amount: bigint | null, asset: SwapAsset | null): string | null {
  return amount === null || asset === null ? null : swapAmountText(amount, asset);
}

/** "1.5 BTC → 30 ETH" */
export function swapHistoryPairLine(row: SwapHistoryRow): string {
  const { entry, from, fromTicker } = row;
  const sent = swapHistoryLegAmount(entry.amountFrom, from) ?? fromTicker;
  return `${sent} → ${receivedLeg(row)}`;
}

export function swapHistoryTitle(row: SwapHistoryRow): string {
  return row.entry.kind === 'privatePay'
    ? `${SwapOrderMessages.statuses.privatePay} · ${receivedLeg(row)}`
    : swapHistoryPairLine(row);
}

// Made for each text: one that is kept would stay in the time zone that the user has left.
const moment = () => new Intl.DateTimeFormat('en-US', { dateStyle: 'medium', timeStyle: 'short' });

export function swapHistoryTimestamp(milliseconds: number): string {
  return milliseconds === 0 ? '—' : moment().format(milliseconds);
}

function receivedLeg({ entry, to, toTicker }: SwapHistoryRow): string {
  return swapHistoryLegAmount(entry.amountTo, to) ?? toTicker;
}
