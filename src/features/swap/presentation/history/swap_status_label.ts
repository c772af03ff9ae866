/*
 * Looks up the text for a status in the message table.
 */
import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SwapOrderMessages } from '#/l10n/swap_order_messages';

export function swapStatusLabel(status: SwapOrderStatus): string {
  return SwapOrderMessages.statuses[status];
}
