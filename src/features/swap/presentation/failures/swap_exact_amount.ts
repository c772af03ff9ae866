import type { Asset } from '#/core/assets/asset';
import { AmountFormatter } from '#/core/money/amount_formatter';

/** For amounts that have to match to the last digit: "1,234.5 USDT". */
export function swapExactAmount(amount: bigint, asset: Asset): string {
  const { decimals: displayDecimals, ticker } = asset;
  return `${AmountFormatter.format(amount, asset, { displayDecimals, group: true })} ${ticker}`;
}
