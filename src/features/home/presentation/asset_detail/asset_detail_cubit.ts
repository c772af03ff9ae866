/*
 * Holds the asset, total and dollar value that an asset's page shows. The constructor starts from
 * the given balance, or from the id alone with both figures null. Then load() reads the wallet if
 * the total is missing, and looks for a price once a total is known. Each step emits by itself, so
 * the total can appear before its value.
 */
import { dollarTokenAssetId } from '#/config/deployment';
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { assetForId } from '#/core/assets/asset_for_id';
import { usdValueOf } from '#/core/assets/usd_value_of';
import type { PriceService } from '#/core/prices/price_service';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import { Cubit } from '#/toolkit/bloc';
import { Value } from '#/toolkit/value';

interface AssetDetailParts {
  readonly assetId: string;
  /** What the page was opened with. */
  readonly balance: AssetBalance | null;
  /** Of the open wallet; null without one. */
  readonly getBalances: Pick<GetBalances, 'call'> | null;
  readonly prices: Pick<PriceService, 'usdPrices'>;
}

export class AssetDetailState extends Value<{
  readonly asset: Asset;
  /** In atomic units; null while nobody knows. */
  readonly total: bigint | null;
  /** Of the total, in dollars; null without a price. */
  readonly usdValue: number | null;
}> {}

/** What the open wallet holds of one asset. */
export class AssetDetailCubit extends Cubit<AssetDetailState> {
  readonly #parts: AssetDetailParts;

  constructor(parts: AssetDetailParts) {
    const { assetId, balance } = parts;
    super(
      new AssetDetailState({
        asset: balance?.asset ?? assetForId(assetId),
        total: balance?.total ?? null,
        usdValue: null,
      }),
    );
    this.#parts = parts;
  }

  async load(): Promise<void> {
    // Compared with null, so a known total of 0n is not read again.
    if (this.state.total === null) {
      await this.#readBalance();
    }
    // Taken from the state after the await, since the read may have replaced both.
    const { asset, total } = this.state;
    if (total !== null) {
      const prices = asset.id === dollarTokenAssetId ? [] : await this.#parts.prices.usdPrices([asset]);
      this.emit(this.state.copyWith({ usdValue: usdValueOf({ asset, total }, new Map(prices)) }));
    }
  }

  async #readBalance(): Promise<void> {
    const balances = await this.#parts.getBalances?.call();
    if (balances?.ok) {
      const balance = balances.value.get(this.#parts.assetId);
      // A successful answer without this asset means zero. A failed one, or no wallet, emits
      // nothing and leaves null.
      this.emit(this.state.copyWith({ asset: balance?.asset, total: balance?.total ?? 0n }));
    }
  }
}
