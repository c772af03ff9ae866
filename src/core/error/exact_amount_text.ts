import type { Asset } from '../assets/asset';
import { atomicToDecimal } from '../money/atomic_to_decimal';

/** With every digit: a limit that was rounded down would be refused again. */
export function exactAmountText(amount: bigint, asset: Asset): string {
  return `${atomicToDecimal(amount, asset.decimals)} ${asset.ticker}`;
}
