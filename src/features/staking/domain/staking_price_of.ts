import type { Asset } from '#/core/assets/asset';
import { priceServiceToken } from '#/core/prices/price_service';
import { sl } from '#/toolkit/locator';

/** Dollars for one whole unit; null when nobody knows. */
export async function stakingPriceOf(asset: Asset): Promise<number | null> {
  const prices = sl.isRegistered(priceServiceToken)
    ? await sl.get(priceServiceToken).usdPrices([asset])
    : null;
  return prices?.get(asset.id) ?? null;
}
