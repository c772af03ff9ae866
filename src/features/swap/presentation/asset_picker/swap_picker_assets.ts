import type { CoinType } from '#/core/coins/coin_type';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { SwapPickerChip } from '#/core/swaps/swap_picker_chips';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapPairConstraint } from '../../domain/native/swap_pair_constraint';

interface SwapPickerOffer {
  readonly coin: CoinType;
  /** The asset on the other side. */
  readonly opposite: SwapAsset;
  /** What providers swap beyond the curated assets. */
  readonly catalogue: readonly SwapAsset[];
}

interface SwapPickerFilter {
  readonly query: string;
  readonly chip: SwapPickerChip;
}

/** A title, or an asset below it. */
export type SwapPickerEntry = string | SwapAsset;

/** What can be chosen for one side of a swap. The catalogue has thousands, so the pairs are looked at only once. */
export class SwapPickerAssets {
  readonly #own: readonly SwapAsset[];
  readonly #others: readonly SwapAsset[];

  constructor({ coin, opposite, catalogue }: SwapPickerOffer) {
    const constraint = SwapPairConstraint.forOpposite(opposite, coin);
    const pinned = CuratedSwapAssets.pinnedFor(coin);
    const seen = new Set(pinned.map(({ key }) => key));
    const others = [...CuratedSwapAssets.itemsFor(coin), ...catalogue].filter(({ key }) => {
      const isNew = !seen.has(key);
      seen.add(key);
      return isNew;
    });
    this.#own = pinned.filter((asset) => constraint.allows(asset));
    this.#others = others.filter((asset) => constraint.allows(asset));
  }

  find({ query, chip }: SwapPickerFilter): readonly SwapPickerEntry[] {
    const wanted = query.toLowerCase();
    const matches = (asset: SwapAsset) =>
      chip.matches(asset) &&
      [asset.displayTicker, asset.name, asset.networkLabel].some((text) =>
        text.toLowerCase().includes(wanted),
      );
    return [
      ...titled(SwapFormMessages.yourAssets, this.#own.filter(matches)),
      ...titled(SwapFormMessages.allAssets, this.#others.filter(matches)),
    ];
  }
}

function titled(title: string, assets: readonly SwapAsset[]): readonly SwapPickerEntry[] {
  return assets.length === 0 ? [] : [title, ...assets];
}
