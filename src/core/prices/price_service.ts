import { token } from '#/toolkit/locator';
import type { Asset } from '../assets/asset';

/** Dollars for one whole unit of each asset, by asset id. Assets without a price are left out. */
export type UsdPrices = ReadonlyMap<string, number>;

export interface PriceService {
  /** Never fails: an asset whose price can't be had now keeps its last one. */
  usdPrices(assets: readonly Asset[]): Promise<UsdPrices>;
  /** Recent prices only, without asking anyone. */
  cachedUsdPrices(assets: readonly Asset[]): UsdPrices;
}

export const priceServiceToken = token<PriceService>('PriceService');
