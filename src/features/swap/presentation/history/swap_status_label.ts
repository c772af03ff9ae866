import type { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SwapStateMessages } from '#/l10n/swap_state_messages';

export function swapStatusLabel(status: SwapOrderStatus): string {
  return SwapStateMessages[status];
}
