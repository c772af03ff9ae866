import { amountText } from '#/core/money/amount_text';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';

/** "1,234.5678 ETH". An exact one has every digit that there is. */
export function swapAmountText(amount: bigint, asset: SwapAsset, { isExact = false } = {}): string {
  const { decimals } = swapFormattingAsset(asset);
  const unit = { decimals, ticker: asset.displayTicker };
  return amountText(amount, unit, isExact ? { displayDecimals: decimals } : {});
}
