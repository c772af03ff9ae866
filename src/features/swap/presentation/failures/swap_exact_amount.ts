import type { Asset } from '#/core/assets/asset';
import { amountText } from '#/core/money/amount_text';

/** For amounts that have to match to the last digit: "1,234.5 USDT". */
export function swapExactAmount(amount: bigint, asset: Asset): string {
  return amountText(amount, asset, { displayDecimals: asset.decimals });
}
