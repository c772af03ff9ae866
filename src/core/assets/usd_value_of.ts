import { dollarTokenAssetId } from '#/config/deployment';
import { AmountFormatter } from '../money/amount_formatter';
import type { AssetBalance } from './asset_balance';

/** Null when the price isn't known. `prices` are dollars by asset id. */
export function usdValueOf(
  { asset, total }: Pick<AssetBalance, 'asset' | 'total'>,
  prices: ReadonlyMap<string, number>,
): number | null {
  const price = asset.id === dollarTokenAssetId ? 1 : prices.get(asset.id);
  return price === undefined ? null : AmountFormatter.toDouble(total, asset) * price;
}
