/*
 * Writes an atomic amount with the decimals of the formatting asset and the ticker that the swap
 * asset shows to users.
 */
import { amountText } from '#/core/money/amount_text';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';

/** "1,234.5678 ETH" */
export function swapAmountText(amount: bigint, asset: SwapAsset): string {
  const { decimals } = swapFormattingAsset(asset);
  return amountText(amount, { decimals, ticker: asset.displayTicker });
}
